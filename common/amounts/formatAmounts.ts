/** Amounts of euros and rates as French screens and documents write them. */
import { MISSING } from "../texts/missing.ts"

type Value = number | null | undefined

/**
 * Halves go away from zero on the exact value that the number holds: hence `toFixed` first, since the platform's formats
 * round its shortest writing.
 */
function frenchFormat(minimumFractionDigits: number, maximumFractionDigits: number, currency?: "EUR") {
  const format = new Intl.NumberFormat("fr-FR", {
    style: currency ? "currency" : "decimal",
    currency,
    minimumFractionDigits,
    maximumFractionDigits,
    // Never « -0 € ».
    signDisplay: "negative",
  })
  return (value: number) => format.format(value.toFixed(maximumFractionDigits) as `${number}`)
}

const euros = frenchFormat(0, 0, "EUR")
const eurosAndCents = frenchFormat(2, 2, "EUR")
const upToTwoDecimals = frenchFormat(0, 2)
const upToThreeDecimals = frenchFormat(0, 3)
/** By count of decimals, each made at its first use. */
const fixed: ReturnType<typeof frenchFormat>[] = []

function withDecimals(value: number, decimals: number): string {
  return (fixed[decimals] ??= frenchFormat(decimals, decimals))(value)
}

/** 1234.5 is « 1 235 € ». */
export function formatEuros(amount: Value): string {
  return amount == null ? MISSING : euros(amount)
}

/** 1234.5 is « 1 234,50 € ». */
export function formatEurosCents(amount: Value): string {
  return amount == null ? MISSING : eurosAndCents(amount)
}

/** 0.125 is « 13 % », or « 12,5 % » with one decimal. */
export function formatPercent(fraction: Value, decimals = 0): string {
  return fraction == null ? MISSING : `${withDecimals(fraction * 100, decimals)} %`
}

/** With the decimals it has, two at most: 0.125 is « 12,5 % », one third « 33,33 % ». */
export function formatPercentRounded(fraction: Value): string {
  return fraction == null ? MISSING : `${upToTwoDecimals(Math.round(fraction * 10_000) / 100)} %`
}

/** What an amount field first holds: 1234.5 is « 1 234,5 ». */
export function amountForInput(amount: Value): string {
  return amount == null ? "" : upToTwoDecimals(amount)
}

/** The same, by the name the forms know. */
export const formatAmount = amountForInput

/** What a number field first holds: « 12 », but « 1 234,50 ». */
export function numberForInput(value: Value): string {
  return value == null ? "" : withDecimals(value, Number.isInteger(value) ? 0 : 2)
}

/** What a rate field first holds: 0.125 is « 12,5 ». */
export function percentForInput(fraction: Value): string {
  return fraction == null ? "" : upToThreeDecimals(Math.round(fraction * 100_000) / 1000)
}

/** A count, its thousands apart: « 1 234 ». */
export function formatCount(count: number): string {
  return upToTwoDecimals(count)
}
