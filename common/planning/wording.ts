/** A name as the planning's sentences quote it. */
export function quoted(name: string): string {
  return `« ${name} »`
}

/** "1 jour", "2 jours": the plural starts at 2. */
export function counted(count: number, word: string): string {
  return `${count} ${plural(count, word)}`
}

export function plural(count: number, word: string): string {
  return count > 1 ? `${word}s` : word
}

/** The first names quoted, "…" standing for the others. */
export function someQuoted(names: readonly string[], most: number): string {
  return names.slice(0, most).map(quoted).join(", ") + (names.length > most ? "…" : "")
}
