const PARIS_DAY = new Intl.DateTimeFormat("en-CA", {
  timeZone: "Europe/Paris",
  year: "numeric",
  month: "2-digit",
  day: "2-digit",
})

/** The day it is in France at that moment, as `YYYY-MM-DD`. */
export function parisDay(moment: Date): string {
  return PARIS_DAY.format(moment)
}
