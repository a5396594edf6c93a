/*
 * Pins the notation of predecessors from both sides: two tables feed accepted and refused texts to
 * the parser, then random links are written and read back. Every reading is made for task t4, in a
 * planning where only rows 1, 2, 3, 4 and 7 exist, so the tables can name both a missing row and
 * the task itself.
 */
import * as fc from "fast-check"
import { expect, it } from "vitest"
import type { LinkType } from "./planning.ts"
import { formatPredecessors, parsePredecessors } from "./predecessorNotation.ts"

const rowToId = (row: number) => ([1, 2, 3, 4, 7].includes(row) ? `t${row}` : null)
const read = (text: string) => parsePredecessors(text, rowToId, "t4")

// 1.5 sem is 7.5 days, rounded to 8 before the sign applies: « 3-1.5 sem » gives -8, where
// rounding -7.5 would give -7.
it.each<[string, string, LinkType, number, number | null]>([
  ["3", "t3", "FD", 0, null],
  ["3 dd", "t3", "DD", 0, null],
  ["07", "t7", "FD", 0, null],
  ["3+2", "t3", "FD", 2, null],
  ["3FD+2 j", "t3", "FD", 2, null],
  ["3−2 j", "t3", "FD", -2, null],
  ["3FF+1 sem", "t3", "FF", 5, null],
  ["3DF-1 mois", "t3", "DF", -20, null],
  ["3+1.5 sem", "t3", "FD", 8, null],
  ["3-1.5 sem", "t3", "FD", -8, null],
  ["3-30 %", "t3", "FD", 0, -30],
  ["3-0%", "t3", "FD", 0, 0],
])("reads « %s »", (text, predecesseurId, type, decalage, decalagePct) => {
  expect(read(text)).toEqual({ ok: true, liens: [{ predecesseurId, type, decalage, decalagePct }] })
})

it.each([
  ["3 sem", "« 3 sem » : un prédécesseur s’écrit comme « 3 », « 3DD » ou « 3FD+2 j »."],
  ["3XX", "« 3XX » : le lien est FD, DD, FF ou DF."],
  ["09", "Il n’y a pas de ligne 09."],
  ["3;4", "Une tâche ne peut pas se précéder elle-même."],
  ["3, 03DD", "La ligne 03 est citée deux fois."],
  ["3FD+2 h", "« 3FD+2 h » : le décalage se compte en j, sem, mois ou %."],
])("refuses « %s »", (text, erreur) => {
  expect(read(text)).toEqual({ ok: false, erreur })
})

it("writes links in the order of rows, and reads them back the same", async () => {
  const lien = fc.record({
    row: fc.constantFrom(1, 2, 3, 7),
    type: fc.constantFrom<LinkType[]>("FD", "DD", "FF", "DF"),
    lag: fc.integer({ min: -40, max: 40 }),
    isPercent: fc.boolean(),
  })
  // Rows are unique because a repeated one is refused, and sorted because that is how they are
  // written. A lag of 0 % isn't written, so it could only come back as null.
  const liensOf = fc.uniqueArray(lien, { selector: ({ row }) => row }).map((drawn) =>
    drawn
      .sort((a, b) => a.row - b.row)
      .map(({ row, type, lag, isPercent }) => ({
        predecesseurId: `t${row}`,
        type,
        decalage: isPercent ? 0 : lag,
        decalagePct: isPercent && lag !== 0 ? lag : null,
      })),
  )
  await fc.assert(
    fc.property(liensOf, (liens) => {
      const text = formatPredecessors(liens.toReversed(), (id) => Number(id.slice(1)))
      expect(read(text)).toEqual({ ok: true, liens })
    }),
  )
  // These are only written, never read back, so t4 may appear.
  const shown = [
    { predecesseurId: "t4", type: "FF" as const, decalage: 0, decalagePct: 30 },
    { predecesseurId: "t3", type: "FD" as const, decalage: 0, decalagePct: 0 },
    { predecesseurId: "t2", type: "FD" as const, decalage: -3 },
    { predecesseurId: "gone", type: "FD" as const, decalage: 0 },
  ]
  expect(formatPredecessors(shown, (id) => (id === "gone" ? null : Number(id.slice(1))))).toBe(
    "2FD−3 j;3;4FF+30%",
  )
})
