import { stat } from "node:fs/promises"
import { setTimeout as wait } from "node:timers/promises"
import type { Delais } from "./delais.ts"

/**
 * Which file lies at a path, null for none. Writing into a file keeps its identity, replacing it changes it. The date of
 * birth counts because disks soon give the number of a deleted file to a new one.
 */
export async function identite(path: string): Promise<string | null> {
  try {
    const { dev, ino, birthtimeNs } = await stat(path, { bigint: true })
    return `${dev}:${ino}:${birthtimeNs}`
  } catch {
    return null
  }
}

/** Resolves once another file than the known one lies at the path, with its identity; fails when the path stays empty. */
export async function veiller(
  path: string,
  connue: string | null,
  { VEILLE_MS, ABSENCES_TOLEREES }: Delais,
  signal: AbortSignal,
): Promise<string> {
  let absences = 0
  for (;;) {
    const trouvee = await identite(path)
    if (trouvee !== null && trouvee !== connue) return trouvee
    absences = trouvee === null ? absences + 1 : 0
    if (absences === ABSENCES_TOLEREES) throw new Error("le fichier surveillé a disparu")
    await wait(VEILLE_MS, undefined, { signal, ref: false })
  }
}
