import { expect, test } from "vitest"
import { Refusal } from "#backend/http/refusal.ts"
import { Database } from "./database.ts"
import { Records } from "./records.ts"
import { recordTable } from "./recordTable.ts"

const points = recordTable<{ text: string; closed: boolean; due: string | null }>("point", {
  staleCode: "POINT_MODIFIE",
})
const point = { text: "Reprendre le joint", closed: false, due: null }

/** A clock that stands still: nothing may rely on time having passed. */
const now = () => new Date("2026-03-02T08:00:00Z")

function openRecords(): [Records, Records] {
  const database = new Database(":memory:", [{ name: "points", schema: [points] }])
  return [new Records(database, "firm", now), new Records(database, "other firm", now)]
}

test("no firm reaches the records of another", () => {
  const [ours, theirs] = openRecords()
  const { id } = ours.create(points, point, { project: "p" })
  theirs.create(points, point, { id, project: "p" })
  expect(theirs.update(points, id, { text: "la leur" }).text).toBe("la leur")
  theirs.removeProject("p")
  expect(theirs.list(points)).toEqual([])
  expect(() => theirs.remove(points, id)).toThrow(Refusal)
  expect(ours.list(points)).toMatchObject([{ id, text: point.text, version: 1 }])
})

test("a change is refused when the record changed since it was read", () => {
  const [records] = openRecords()
  const read = records.create(points, point)
  const changed = records.update(points, read.id, { closed: true }, { updatedAt: read.updatedAt })
  expect(changed).toMatchObject({ text: point.text, closed: true, version: 2 })
  for (const known of [{ updatedAt: read.updatedAt }, { version: 1 }])
    expect(() => records.update(points, read.id, { text: "autre" }, known)).toThrow(
      expect.objectContaining({ status: 409, code: "POINT_MODIFIE" }),
    )
  expect(records.get(points, read.id)).toEqual(changed)
})

test("a field given as null is emptied, one given as undefined is kept", () => {
  const [records] = openRecords()
  const { id } = records.create(points, { ...point, due: "2026-04-01" })
  expect(records.update(points, id, { due: undefined }).due).toBe("2026-04-01")
  expect(records.update(points, id, { due: null }).due).toBeNull()
})

test("lists are narrowed by field, and paged in the order of creation", () => {
  const [records] = openRecords()
  for (const [text, closed] of [
    ["a", false],
    ["b", true],
    ["c", false],
    ["d", false],
  ] as const)
    records.create(points, { ...point, text, closed })
  const texts = (options: object) => records.list(points, options).map(({ text }) => text)
  const open = { where: { closed: false, due: null } }
  expect(texts(open)).toEqual(["a", "c", "d"])
  expect(texts({ ...open, newestFirst: true, limit: 2, offset: 1 })).toEqual(["c", "a"])
  expect(records.count(points, open)).toBe(3)
})
