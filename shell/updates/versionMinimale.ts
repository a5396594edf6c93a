/**
 * The oldest version that still may work: below it, the hosted gateway refuses its services and updating is mandatory.
 * Both read it from the same file, published beside the updates.
 */
const LONGEST_WAIT = 10_000

/** None when it isn't published or can't be read: nothing is mandatory then. */
export async function lireMinimum(feed: string): Promise<string | null> {
  try {
    const answer = await fetch(`${feed}/version-minimale.yml`, {
      cache: "no-store",
      signal: AbortSignal.timeout(LONGEST_WAIT),
    })
    return answer.ok ? versionDuFichier(await answer.text()) : null
  } catch {
    return null
  }
}

/** The file reads `version: X.Y.Z`. */
export function versionDuFichier(texte: string): string | null {
  const value = /^[^\S\n]*version[^\S\n]*:[^\S\n]*["']?([^"'\s]*)/m.exec(texte)?.[1]
  return value && lireVersion(value) ? value : null
}

/** The three numbers of `1.2.3`, `v1.2.3` or `1.2.3-essai`. */
export function lireVersion(v: string | null): number[] | null {
  const numbers = /^v?(\d+)\.(\d+)\.(\d+)/.exec(v?.trim() ?? "")
  return numbers && numbers.slice(1).map(Number)
}

/** Negative when `a` is the older. What can't be read is older than any version. */
export function comparer(a: string | null, b: string | null): -1 | 0 | 1 {
  const [left, right] = [lireVersion(a), lireVersion(b)]
  if (!left || !right) return left ? 1 : right ? -1 : 0
  const difference = left.map((number, place) => number - right[place]!).find((number) => number !== 0)
  return Math.sign(difference ?? 0) as -1 | 0 | 1
}

export function estObligatoire(versionCourante: string, minimum: string | null): boolean {
  return minimum !== null && comparer(versionCourante, minimum) < 0
}
