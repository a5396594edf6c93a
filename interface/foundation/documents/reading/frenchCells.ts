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
for (const part of ["month", "weekday"]) {
  for (const length of ["short", "long"]) {
    const [english, french] = ["en-US", "fr-FR"].map(
      (locale) => new Intl.DateTimeFormat(locale, { [part]: length, timeZone: "UTC" }),
    )
    // The days of a year name them all.
    for (let day = 1; day <= 366; day++) {
      const date = Date.UTC(2024, 0, day)
      FRENCH_WORDS.set(english!.format(date), french!.format(date))
    }
  }
}
