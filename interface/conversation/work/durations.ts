/**
 * Turns milliseconds into short texts, with negative values held at zero. A finished duration
 * rounds, first to seconds and then to minutes, so 90 s reads "2 min"; the running time floors, so
 * it never shows a second that has not fully passed.
 */
const twoDigits = (value: number) => String(value).padStart(2, "0")

/** « 45 s », « 2 min », « 1 h 30 »: how long a finished run took. */
export function formatRunDuration(ms: number): string {
  const seconds = Math.max(0, Math.round(ms / 1000))
  if (seconds < 60) return `${seconds} s`
  const minutes = Math.round(seconds / 60)
  if (minutes < 60) return `${minutes} min`
  return `${Math.floor(minutes / 60)} h ${twoDigits(minutes % 60)}`
}

/** « 1:15 », « 1:02:03 »: the running time. */
export function formatChrono(ms: number): string {
  const seconds = Math.max(0, Math.floor(ms / 1000))
  const minutes = Math.floor(seconds / 60)
  const hours = Math.floor(minutes / 60)
  const parts = hours > 0 ? [hours, twoDigits(minutes % 60)] : [minutes]
  return [...parts, twoDigits(seconds % 60)].join(":")
}
