/** Codes of a unit that runs through nights, weekends and holidays; the second five are estimates. */
const ELAPSED_FORMATS = new Set([4, 6, 8, 10, 12, 36, 38, 40, 42, 44])
const PERCENT_FORMATS = new Set([19, 20, 51, 52])

const MINUTES_PER_ELAPSED_WEEK = 7 * 24 * 60
const WORKING_DAYS_PER_WEEK = 5

/** Hours of a text such as "PT40H0M0S"; 0 for any other. */
export function projectDurationHours(text: string): number {
  const parts =
    /^P(?:(\d+(?:\.\d+)?)D)?T?(?:(\d+(?:\.\d+)?)H)?(?:(\d+(?:\.\d+)?)M)?(?:(\d+(?:\.\d+)?)S)?$/.exec(text)
  if (!parts) return 0
  const [days, hours, minutes, seconds] = parts.slice(1).map((part) => Number(part ?? 0))
  return days! * 24 + hours! + minutes! / 60 + seconds! / 3600
}

/** Whole working days of a duration or a lag, whose format tells whether it counts working time. */
export function workingDaysOf(minutes: number, format: number, minutesPerDay: number): number {
  const days = ELAPSED_FORMATS.has(format)
    ? (minutes / MINUTES_PER_ELAPSED_WEEK) * WORKING_DAYS_PER_WEEK
    : minutes / minutesPerDay
  return Math.round(days) || 0
}

export function isPercentFormat(format: number): boolean {
  return PERCENT_FORMATS.has(format)
}
