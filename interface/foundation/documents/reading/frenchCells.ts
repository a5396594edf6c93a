/** The library formats cells in English: 1,234.50 and Mar 2025. */

export function frenchNumber(text: string): string {
  return text.replace(/\d[\d,]*(?:\.\d+)?/, (number) =>
    number.replace(/[,.]/g, (mark) => (mark === "," ? "\u202f" : ",")),
  )
}

export function frenchDateWords(text: string): string {
  return text.replace(/[A-Za-z]{3,}/g, (word) => FRENCH_WORDS.get(word) ?? word)
}

const FRENCH_WORDS = new Map<string, string>()
for (const style of ["short", "long"] as const) {
  const names = (locale: string, part: "month" | "weekday", count: number) => {
    const format = new Intl.DateTimeFormat(locale, { [part]: style, timeZone: "UTC" })
    return Array.from({ length: count }, (_, index) =>
      format.format(Date.UTC(2024, part === "month" ? index : 0, part === "month" ? 1 : index + 1)),
    )
  }
  for (const [part, count] of [
    ["month", 12],
    ["weekday", 7],
  ] as const) {
    const french = names("fr-FR", part, count)
    for (const [index, word] of names("en-US", part, count).entries()) FRENCH_WORDS.set(word, french[index]!)
  }
}
