/*
 * These tests pin down how a slipped schedule is explained: which lots caused the delay, and
 * whether retained bad-weather days cover it. Both calculations get the same `ouvresEntre`, taken
 * from a calendar that starts on Monday 3 March 2025 with no closures, so the expected figures can
 * be counted by hand on the weeks of that month.
 */
import { expect, it } from "vitest"
import { WorkingCalendar } from "../schedule/workingCalendar.ts"
import { links } from "../testing/contents.ts"
import { delayByLot } from "./delayByLot.ts"
import { weatherAllowance } from "./weatherAllowance.ts"

const { ouvresEntre } = new WorkingCalendar({ debutLe: "2025-03-03", chomes: [] })

it("shares the delay among the lots that caused it", () => {
  const row = (id: string, lotId: string | null, fin: string, more = {}) => ({
    id,
    parentId: null,
    lotId,
    fin: `2025-03-${fin}`,
    critique: true,
    recapitulative: false,
    ...more,
  })
  // All baselines are Friday the 7th. "first" ends on the 12th, 3 working days late; "follows" is
  // 5 late but inherits 3, so lot b answers for 2. "caught_up" is 2 late after inheriting 3, so it
  // adds nothing.
  const tasks = [
    row("first", "a", "12"),
    row("follows", "b", "14"),
    row("caught_up", "c", "11"),
    row("free", "a", "21", { critique: false }),
    row("new", "a", "21"),
    row("summary", null, "14", { recapitulative: true }),
    row("after_summary", "c", "14"),
    row("inside", "c", "12", { parentId: "summary" }),
    row("alone", null, "10"),
  ]
  // "new" has no baseline end, so it has no shift and stays out of the shares although it ends
  // last.
  const planned = tasks.filter(({ id }) => id !== "new").map(({ id }) => [id, "2025-03-07"] as const)
  // "after_summary" inherits the summary's 5 days, and "inside" inherits 3 through the link that
  // enters its parent, so lot c gets no share.
  const entering = links("first>follows", "first>caught_up", "summary>after_summary", "first>summary")
  expect(delayByLot(tasks, new Map(planned), entering, ouvresEntre)).toEqual({
    total: 6,
    parts: [
      { lotId: "a", jours: 3, part: 0.5, taches: [{ id: "first", jours: 3 }] },
      { lotId: "b", jours: 2, part: 2 / 6, taches: [{ id: "follows", jours: 2 }] },
      { lotId: null, jours: 1, part: 1 / 6, taches: [{ id: "alone", jours: 1 }] },
    ],
  })
})

it.each<[number, string | null, string, string]>([
  [
    1,
    null,
    "neutre",
    "1 jour d’intempéries retenu au journal. Donnez une date contractuelle à un jalon (sa fiche) pour mesurer les délais.",
  ],
  [6, "2025-03-14", "ok", "Délais contractuels tenus sans les 6 jours d’intempéries retenus au journal."],
  [
    6,
    "2025-03-10",
    "attention",
    "Vous utilisez 4 jours d’intempéries sur 6 pour rester dans les délais contractuels.",
  ],
  [
    2,
    "2025-03-10",
    "retard",
    "Les 2 jours d’intempéries retenus au journal ne suffisent pas : 2 jours de retard au-delà des délais contractuels.",
  ],
  [
    0,
    "2025-03-13",
    "retard",
    "1 jour de retard sur les délais contractuels, sans intempérie retenue pour les couvrir.",
  ],
])("%i days of bad weather against %s", (count, contractualEnd, ton, message) => {
  const days = Array.from({ length: count }, () => ({ jour: "2025-02-03" }))
  // The day on the 20th falls after the status date of the 14th, so it must not raise
  // `disponibles` above `count`.
  const retained = [...days, { jour: "2025-03-20" }]
  const allowance = weatherAllowance(retained, "2025-03-14", contractualEnd, "2025-03-14", ouvresEntre)
  expect(allowance).toMatchObject({ disponibles: count, ton, message })
})
