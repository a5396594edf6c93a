import { formatCount } from "../amounts/formatAmounts.ts"

/** The French plural starts at 2: « 1,5 jour », « 2 jours ». An irregular or longer plural is given. */
export function plural(count: number, singular: string, several = `${singular}s`): string {
  return Math.abs(count) >= 2 ? several : singular
}

/** « 1 lot », « 12 lots », « 1 234 photos ». */
export function counted(count: number, singular: string, several?: string): string {
  return `${formatCount(count)} ${plural(count, singular, several)}`
}
