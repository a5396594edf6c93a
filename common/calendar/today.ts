/** Today on this device, in its own time zone; `parisDay` gives the day it is in France. */
export function todayIso(now = new Date()): string {
  const twoDigits = (value: number) => String(value).padStart(2, "0")
  return `${now.getFullYear()}-${twoDigits(now.getMonth() + 1)}-${twoDigits(now.getDate())}`
}

export function currentMonth(now?: Date): string {
  return todayIso(now).slice(0, 7)
}
