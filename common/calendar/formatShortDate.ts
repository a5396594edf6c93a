import { MISSING } from "../texts/missing.ts"

/** « 07/03/25 »; the day of a longer timestamp is taken as written, no time zone moves it. */
export function formatShortDate(date: string | null | undefined): string {
  return date ? `${date.slice(8, 10)}/${date.slice(5, 7)}/${date.slice(2, 4)}` : MISSING
}
