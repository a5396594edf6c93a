/*
 * Exercises the edits that depend on dates: bringing a planning up to a status date, and laying
 * out a periodic task. The first group computes a real schedule and hands it to the update, as the
 * edit needs the computed dates beside the content. The calendar starts on Monday 3 March 2025 and
 * closes from 4 to 22 August, which the periodic test uses to make several dates collide.
 */
import { expect, it } from "vitest"
import type { PlanningContent, PlanningTask } from "../planning.ts"
import { outlineList } from "../schedule/outline.ts"
import { computeSchedule } from "../schedule/scheduler.ts"
import { WorkingCalendar } from "../schedule/workingCalendar.ts"
import { outlineTexts, tasks } from "../testing/contents.ts"
import { periodicOccurrences, weeklyDates } from "./periodicTasks.ts"
import { type StatusDateOptions, updateAtStatusDate } from "./statusDateUpdate.ts"

const calendar = new WorkingCalendar({
  debutLe: "2025-03-03",
  chomes: [{ du: "2025-08-04", au: "2025-08-22" }],
})

/**
 * Both options default to off, so a test turns on just the behaviour that it checks.
 */
function update(fields: Parameters<typeof tasks>[0], date: string, options: Partial<StatusDateOptions>) {
  const content: PlanningContent = { taches: tasks(fields), liens: [] }
  const schedule = computeSchedule(calendar, content.taches, [])
  if (!schedule.ok) throw new Error(schedule.erreur)
  return updateAtStatusDate(content, schedule.taches, calendar, date, {
    commePrevu: false,
    replanifier: false,
    ...options,
  })
}

const from = (contrainteLe: string): Partial<PlanningTask> => ({
  contrainte: "DEBUT_AU_PLUS_TOT_LE",
  contrainteLe,
})
/**
 * Seen from Tuesday 11 March, A and the milestone M should be done, B should be under way and
 * `later` should not have begun.
 */
const week = {
  A: 5,
  B: from("2025-03-10"),
  M: { duree: 0, ...from("2025-03-07") },
  later: from("2025-03-12"),
}

it("marks as done what should be done", () => {
  const result = update(week, "2025-03-11", { commePrevu: true })
  // B's 40 % stands for two days worked, the 10th and the 11th, out of five. The milestone starts
  // and finishes on the same day.
  expect(result.ok && result.contenu.taches).toMatchObject([
    { avancement: 100, debutReelLe: "2025-03-03", finReelleLe: "2025-03-07" },
    { avancement: 40, debutReelLe: "2025-03-10", finReelleLe: null },
    { avancement: 100, debutReelLe: "2025-03-07", finReelleLe: "2025-03-07" },
    { avancement: 0, debutReelLe: null },
  ])
})

it("moves what has not started after the status date", () => {
  // Without `commePrevu` no row counts as started, even A, which was planned for the 3rd; all are
  // held to the next working day.
  const result = update(week, "2025-03-11", { replanifier: true })
  expect(result.ok && result.contenu.taches.map(({ contrainteLe }) => contrainteLe)).toEqual([
    "2025-03-12",
    "2025-03-12",
    "2025-03-12",
    "2025-03-12",
  ])
})

it.each<[string, Partial<PlanningTask>, string, Partial<StatusDateOptions>, number]>([
  ["a late task lasts longer", { duree: 5, debutReelLe: "2025-03-10", avancement: 20 }, "2025-03-14", {}, 9],
  [
    "a task on time keeps its duration",
    { duree: 3, debutReelLe: "2025-03-10", avancement: 33 },
    "2025-03-10",
    {},
    3,
  ],
  [
    "so does one advanced as planned",
    { duree: 7, ...from("2025-03-10") },
    "2025-03-13",
    { commePrevu: true },
    7,
  ],
  [
    "an unfinished task past its end does not",
    { duree: 5, debutReelLe: "2025-03-10", avancement: 99 },
    "2025-03-14",
    {},
    6,
  ],
])("%s", (_, fields, date, options, days) => {
  // The unstarted row gives the update something to move, so that it isn't refused when the
  // duration of A doesn't change.
  const result = update({ A: fields, unstarted: 1 }, date, { replanifier: true, ...options })
  expect(result.ok && result.contenu.taches[0]!.duree).toBe(days)
})

it("has nothing to update before the first task", () => {
  expect(update(week, "2025-02-28", { commePrevu: true, replanifier: true })).toEqual({
    ok: false,
    erreur: "Rien à mettre à jour à cette date : le planning la décrit déjà.",
  })
})

it("lists the dates of a weekday", () => {
  // Weekday 2 is Tuesday and the step is two weeks; the next date would be 1 April, past the end.
  expect(weeklyDates("2025-03-03", "2025-03-31", 2, 2)).toEqual(["2025-03-04", "2025-03-18"])
  // Both bounds are included.
  expect(weeklyDates("2025-03-04", "2025-03-04", 2, 1)).toEqual(["2025-03-04"])
  // The range holds well over a thousand Mondays, so this checks the cap of 520 dates.
  expect(weeklyDates("2025-03-03", "2050-01-01", 1, 1)).toHaveLength(520)
})

it("makes one occurrence for the dates that fall on the same working day", () => {
  const ouvre = (date: string) => calendar.jour(calendar.borne(date, "apres"))
  // Six Tuesdays are asked for. Those of 5, 12 and 19 August fall in the closure and all move to
  // Monday the 25th, which leaves four occurrences.
  const request = { nom: "Réunion", duree: 1, dates: weeklyDates("2025-07-29", "2025-09-02", 2, 1), ouvre }
  const result = periodicOccurrences({ taches: tasks({ A: 1, B: 1 }), liens: [] }, "A", request)
  if (!result.ok) throw new Error(result.erreur)
  expect(outlineTexts(outlineList(result.contenu))).toEqual([
    "A",
    "Réunion",
    "  Réunion 1",
    "  Réunion 2",
    "  Réunion 3",
    "  Réunion 4",
    "B",
  ])
  // Stored order differs from outline order: A, B and the new summary come first, then the
  // occurrences.
  expect(result.contenu.taches.slice(3).map(({ contrainteLe }) => contrainteLe)).toEqual([
    "2025-07-29",
    "2025-08-25",
    "2025-08-26",
    "2025-09-02",
  ])
  expect(periodicOccurrences(result.contenu, null, { ...request, dates: [] }).ok).toBe(false)
})
