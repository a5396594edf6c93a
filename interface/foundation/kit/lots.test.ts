/*
 * Checks the choices built from lots: the company stands in brackets only when a lot has one, and
 * an empty label still adds a first choice.
 */
import { expect, test } from "vitest"
import { lotOptions } from "./lots.tsx"

test("the lots to choose from, with the company that holds each", () => {
  const lots = [
    { id: "a", num: "01", designation: "Gros œuvre", entreprise: "Val de Seine" },
    { id: "b", num: "02", designation: "Charpente" },
  ]
  const choices = [
    ["a", "Lot 01 — Gros œuvre (Val de Seine)"],
    ["b", "Lot 02 — Charpente"],
  ]
  expect(lotOptions({ lots })).toEqual(choices)
  expect(lotOptions({ lots }, "")).toEqual([["", ""], ...choices])
})
