/*
 * Checks the French writing of amounts and rates, the reading of what people type, and that the
 * two agree. Tables pin the rounding and the refusals; a property then sends generated amounts
 * through both directions.
 */
import { assert, integer, property } from "fast-check"
import { expect, test } from "vitest"
import {
  amountForInput,
  formatEuros,
  formatEurosCents,
  formatPercent,
  formatPercentRounded,
  numberForInput,
  percentForInput,
} from "./formatAmounts.ts"
import { parseAmount, parseNumber, parsePercent } from "./parseAmounts.ts"

// In the expected texts "_" is the no-break space before the sign, "'" the narrow one between thousands.
const typeset = (text: string) => text.replaceAll("_", "\u00a0").replaceAll("'", "\u202f")

test.each([
  [formatEuros(null), "—"],
  [formatEuros(undefined), "—"],
  [formatEuros(0.5), "1_€"],
  [formatEuros(-1234.5), "-1'235_€"],
  [formatEuros(-0.2), "0_€"],
  [formatEuros(1234567), "1'234'567_€"],
  [formatEurosCents(1234.5), "1'234,50_€"],
  [formatEurosCents(1.005), "1,00_€"],
  [formatPercent(0.125), "13 %"],
  [formatPercent(0.125, 1), "12,5 %"],
  [formatPercent(0.07), "7 %"],
  [formatPercentRounded(1 / 3), "33,33 %"],
  [formatPercentRounded(0.125), "12,5 %"],
  [formatPercentRounded(0), "0 %"],
  [amountForInput(1234.5), "1'234,5"],
  [amountForInput(null), ""],
  [numberForInput(1234.5), "1'234,50"],
  [numberForInput(12), "12"],
  [percentForInput(0.125), "12,5"],
  [percentForInput(0.123456), "12,346"],
  [percentForInput(0), "0"],
  [percentForInput(undefined), ""],
])("shows %s", (shown, expected) => {
  expect(shown).toBe(typeset(expected))
})

// Only the first comma becomes a point, so "12,5,3" turns into "12.5,3" and "1.234,56" into
// "1.234.56", which the pattern refuses.
test.each([
  ["1 234,56 €", 1234.56],
  ["1\u202f234,56\u00a0€", 1234.56],
  ["-15", -15],
  [",5", 0.5],
  ["12,", 12],
  ["", null],
  [" \t", null],
  ["12,5,3", null],
  ["1.234,56", null],
  ["douze", null],
  ["1e3", null],
  ["0x10", null],
  [12, null],
])("reads the typed number %j as %s", (text, value) => {
  expect(parseNumber(text)).toBe(value)
})

// 12,345 becomes 1234.5 hundredths, rounded to 1235, hence 0.1235.
test.each([
  ["12,5 %", 0.125],
  [" 7 ", 0.07],
  ["12,345", 0.1235],
  ["", null],
  ["%", null],
  ["abc", null],
  [0.5, null],
])("reads the typed rate %j as %s", (text, value) => {
  expect(parsePercent(text)).toBe(value)
})

test("what an amount field shows reads back as the amount", () => {
  assert(
    property(integer({ min: -1e11, max: 1e11 }), (cents) => {
      const amount = cents / 100
      // NaN is close to nothing, so a text that reads as null fails the property.
      expect(parseAmount(amountForInput(amount)) ?? NaN).toBeCloseTo(amount, 8)
      expect(parseAmount(numberForInput(amount)) ?? NaN).toBeCloseTo(amount, 8)
    }),
  )
})
