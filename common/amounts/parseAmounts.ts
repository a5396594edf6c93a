/** Numbers as people type them in French; what cannot be read is null, never a guess. */

/** « 1 234,56 € » is 1234.56. */
export function parseAmount(text: string): number | null {
  const digits = text.replace(/[\s€]/g, "").replace(",", ".")
  if (!/^[+-]?(\d+\.?\d*|\.\d+)$/.test(digits)) return null
  const value = Number(digits)
  return Number.isFinite(value) ? value : null
}

/** The same for a value that may not be a text at all. */
export function parseNumber(text: unknown): number | null {
  return typeof text === "string" ? parseAmount(text) : null
}

/** « 12,5 % » is 0.125; the percentage keeps two decimals. */
export function parsePercent(text: unknown): number | null {
  const percentage = typeof text === "string" ? parseAmount(text.replace("%", "")) : null
  return percentage === null ? null : Math.round(percentage * 100) / 10_000
}
