/*
 * Checks how a task takes over the dates of the planning it follows, and how spans are found
 * through chains, shared plannings and circles.
 */
import { expect, it } from "vitest"
import { tasks } from "../testing/contents.ts"
import { applySubPlanningDates, planningSpan } from "./subPlannings.ts"

const header = { debutLe: "2025-03-03", chomes: [] }

it("gives a task the dates of the planning that it follows", () => {
  const taches = tasks({ A: { sousPlanningId: "p" }, B: { sousPlanningId: "empty" } })
  // From 03-10 to 03-21 there are 10 working days. A span without an end leaves its task as it
  // was.
  const spans = new Map([
    ["p", { debut: "2025-03-10", fin: "2025-03-21" }],
    ["empty", { debut: "2025-03-10" }],
  ])
  expect(applySubPlanningDates(header, taches, spans)).toEqual([
    { ...taches[0], contrainte: "DOIT_COMMENCER_LE", contrainteLe: "2025-03-10", duree: 10 },
    taches[1],
  ])
  const free = tasks({ A: 1 })
  // The very same array comes back when no task follows a planning.
  expect(applySubPlanningDates(header, free, spans)).toBe(free)
})

it("computes plannings that follow each other, even in a circle", () => {
  const planning = (debutLe: string, ...followed: string[]) => ({
    ...header,
    debutLe,
    taches: tasks(Object.fromEntries(followed.map((id) => [`to_${id}`, { duree: 2, sousPlanningId: id }]))),
    liens: [],
  })
  const plannings = new Map([
    ["top", planning("2025-03-03", "left", "right")],
    ["left", planning("2025-03-03", "works")],
    ["right", planning("2025-03-03", "works")],
    ["works", { ...planning("2025-03-10"), taches: tasks({ A: 5 }) }],
    ["chicken", planning("2025-03-03", "egg")],
    ["egg", planning("2025-03-17", "chicken")],
  ])
  expect(planningSpan("top", plannings)).toEqual({ debut: "2025-03-10", fin: "2025-03-14" })
  // Whichever is asked first is met again by the other, whose task then keeps its own two days:
  // egg gives 03-17 to 03-18 here, and chicken takes that over.
  expect(planningSpan("chicken", plannings)).toEqual({ debut: "2025-03-17", fin: "2025-03-18" })
  expect(planningSpan("egg", plannings)).toEqual({ debut: "2025-03-03", fin: "2025-03-04" })
  expect(planningSpan("?", plannings)).toEqual({})
})
