/*
 * Exercises `Records` on an in-memory database shared by two firms: separation, stale changes,
 * lists, word search, parts and nested transactions. Each test opens its own database, so nothing
 * carries over. The checks go through the public methods, while much of the work behind them is
 * done by the database itself, through its triggers, foreign keys and savepoints.
 */
import { expect, test } from "vitest"
import { Refusal } from "#backend/http/refusal.ts"
import { Database } from "./database.ts"
import { Records } from "./records.ts"
import { recordTable } from "./recordTable.ts"

interface Point {
  text: string
  closed: boolean
  due: string | null
}

/**
 * Has its own code for stale changes, an index for sorting by date and a word index on the text,
 * each used by a test below.
 */
const points = recordTable<Point>("point", {
  staleCode: "POINT_MODIFIE",
  indexed: ["due"],
  searched: ["text"],
})
/**
 * A part of a point: it cannot be created without one.
 */
const photos = recordTable<{ caption: string }>("photo", { parent: points })
const point = { text: "Reprendre le joint", closed: false, due: null }

/** A clock that stands still: nothing may rely on time having passed. */
const now = () => new Date("2026-03-02T08:00:00Z")

/**
 * Both share one connection and differ by tenant alone, so a query that forgot the tenant would
 * show in the tests.
 */
function openRecords(): [Records, Records] {
  const database = new Database(":memory:", [{ name: "points", schema: [points, photos] }])
  return [new Records(database, "firm", now), new Records(database, "other firm", now)]
}

test("no firm reaches the records of another", () => {
  const [ours, theirs] = openRecords()
  const { id } = ours.create(points, point, { project: "p" })
  // The same id and project name as the other firm's record: ids are unique within a tenant, not
  // across them.
  theirs.create(points, point, { id, project: "p" })
  expect(theirs.update(points, id, { text: "la leur" }).text).toBe("la leur")
  theirs.removeProject("p")
  expect(theirs.list(points)).toEqual([])
  expect(() => theirs.remove(points, id)).toThrow(Refusal)
  // Version 1 shows that neither the other firm's update nor its removal touched this record.
  expect(ours.list(points)).toMatchObject([{ id, text: point.text, version: 1 }])
})

test("a change is refused when the record changed since it was read", () => {
  const [records] = openRecords()
  const read = records.create(points, point)
  const changed = records.update(points, read.id, { closed: true }, { updatedAt: read.updatedAt })
  expect(changed).toMatchObject({ text: point.text, closed: true, version: 2 })
  // Either mark of the earlier state is enough to refuse. The clock stands still, so `updatedAt`
  // has to differ after a change even when the time does not.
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

test("lists are narrowed by field, ordered and paged", () => {
  const [records] = openRecords()
  for (const [text, closed, due] of [
    ["a", false, "2026-04-10"],
    ["b", true, null],
    ["c", false, null],
    ["d", false, "2026-04-02"],
  ] as const)
    records.create(points, { text, closed, due })
  const texts = (options: Parameters<typeof records.list<Point>>[1]) =>
    records.list(points, options).map(({ text }) => text)
  // Null looks for the empty field: "b" has no date either, but is closed.
  expect(texts({ where: { closed: false, due: null } })).toEqual(["c"])
  // A list accepts a match with one of its values, and "z" matches nothing without harm.
  expect(texts({ where: { text: ["a", "b", "z"] } })).toEqual(["a", "b"])
  // "a" is one day past the range, and records without a date are outside it.
  expect(texts({ where: { due: { from: "2026-04-02", to: "2026-04-09" } } })).toEqual(["d"])
  // The open ones are a, c, d; reversed they are d, c, a. The offset skips "d" and the limit takes
  // the next two.
  expect(texts({ where: { closed: false }, descending: true, limit: 2, offset: 1 })).toEqual(["c", "a"])
  // Records without a date come last in descending order, and between them the later created comes
  // first.
  expect(texts({ sortBy: "due", descending: true })).toEqual(["a", "d", "c", "b"])
  expect(records.count(points, { where: { closed: false } })).toBe(3)
})

test("words are found by their beginnings, without accents, as the text is now", () => {
  const [ours, theirs] = openRecords()
  const { id } = ours.create(points, { ...point, text: "Relevés d’étanchéité, gros œuvre" })
  const find = (words: string, records = ours) => records.count(points, { words })
  // Each word asked for must begin a word of the text: "lot" is absent and fails its pair, "anche"
  // stands inside a word. A dash holds no word and finds nothing rather than everything.
  expect(["ETANCH releve", "gros oeuvre", "etanche lot", "anche", "—"].map((words) => find(words))).toEqual([
    1, 1, 0, 0, 0,
  ])
  expect(find("releves", theirs)).toBe(0)
  // The index must drop the old words as well as take the new one.
  ours.update(points, id, { text: "Joint" })
  expect([find("releves"), find("joint")]).toEqual([0, 1])
  ours.remove(points, id)
  expect(find("joint")).toBe(0)
})

test("a part is in its parent's project, is reached through its own parent, and goes with it", () => {
  const [ours, theirs] = openRecords()
  const [one, other] = ["p", "q"].map((project) => ours.create(points, point, { project }))
  const photo = ours.create(photos, { caption: "fissure" }, { parent: one! })
  // The project was not given: it comes from the parent.
  expect(photo).toMatchObject({ projectId: "p", parentId: one!.id })
  expect(ours.list(photos, { parent: one!.id })).toEqual([photo])
  // The right id is not enough: a place that does not match hides the record.
  for (const place of [{ parent: other!.id }, { project: "q" }])
    expect(ours.find(photos, photo.id, place)).toBeUndefined()
  // The foreign key includes the tenant, so another firm's point cannot serve as parent.
  expect(() => theirs.create(photos, { caption: "" }, { parent: one! })).toThrow(/FOREIGN KEY/)
  ours.remove(points, one!.id)
  // The database deletes the photo with its point, by the cascade on that key.
  expect(ours.count(photos)).toBe(0)
})

test("a refusal undoes its own part of a transaction and leaves the rest", () => {
  const [records] = openRecords()
  records.transaction(() => {
    records.create(points, point)
    const attempt = () =>
      records.transaction(() => {
        records.create(points, point)
        throw new Refusal(409)
      })
    // Catches the refusal here; if it left the outer work, the first point would be undone too.
    expect(attempt).toThrow(Refusal)
  })
  expect(records.count(points)).toBe(1)
})
