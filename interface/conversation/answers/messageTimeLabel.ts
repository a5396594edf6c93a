/**
 * Labels a message with its local time, adding day and month unless it falls on the current
 * calendar day.
 */
const twoDigits = (value: number) => String(value).padStart(2, "0")

/** « 09:05 » today, « 14/05 09:05 » any other day. */
export function messageTimeLabel(time: number | undefined, now = new Date()): string | undefined {
  // Zero counts as no time, like undefined.
  if (!time) return undefined
  const date = new Date(time)
  const hour = `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`
  if (date.toDateString() === now.toDateString()) return hour
  return `${twoDigits(date.getDate())}/${twoDigits(date.getMonth() + 1)} ${hour}`
}
