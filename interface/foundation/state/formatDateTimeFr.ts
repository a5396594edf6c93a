/**
 * Formats moments with one shared formatter, in the runtime's own time zone; 0 counts as a date.
 */
const FORMAT = new Intl.DateTimeFormat("fr-FR", {
  day: "2-digit",
  month: "2-digit",
  year: "numeric",
  hour: "2-digit",
  minute: "2-digit",
})

/** A moment as « 07/03/2025 14:05 ». */
export function formatDateTimeFr(date: Date | number | null | undefined): string {
  return date == null ? "" : FORMAT.format(date).replace(", ", " ")
}
