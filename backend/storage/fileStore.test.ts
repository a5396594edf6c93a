/*
 * Checks the life of kept files against a real temporary folder and an in-memory database. Records
 * name the files, the database notes those uses, and `removeUnused` deletes what has no use and is
 * past its grace time. The tests move the clock by hand to get past that time.
 */
import { mkdtempSync, readdirSync, rmSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { expect, onTestFinished, test } from "vitest"
import { Database } from "./database.ts"
import { FileStore, type StoredFile } from "./fileStore.ts"
import { Records } from "./records.ts"
import { recordTable } from "./recordTable.ts"

const photos = recordTable<{ file: StoredFile | null }>("photo")
const photo = { name: "façade.jpg", type: "image/jpeg", bytes: Buffer.from("pixels") }

function openStore() {
  const folder = mkdtempSync(join(tmpdir(), "orvel-files-"))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  // An object, so that a test can move the clock after the store was built with it.
  const minutes = { passed: 0 }
  // Counts from the real time, because the disk dates new files by it and the store compares the
  // two.
  const now = () => new Date(Date.now() + minutes.passed * 60_000)
  const database = new Database(":memory:", [{ name: "photos", schema: [photos] }])
  // Looks into the drafts folder too, so a draft left behind would be counted.
  const kept = () =>
    readdirSync(folder, { recursive: true, withFileTypes: true }).filter((entry) => entry.isFile()).length
  return {
    records: new Records(database, "firm", now),
    files: new FileStore(folder, database, now),
    minutes,
    kept,
  }
}

test("a file stays while a record names it, and goes with the last one", async () => {
  const { records, files, minutes, kept } = openStore()
  const first = records.create(photos, { file: files.save(photo) }, { project: "p" })
  // The same bytes under another name: one file on the disk, two records. Without a project, this
  // record outlives the removal of "p".
  const second = records.create(photos, { file: files.save({ ...photo, name: "copie.jpg" }) })
  expect(kept()).toBe(1)
  expect(files.read(second.file!)).toEqual({ ...photo, name: "copie.jpg" })

  // Past the ten minutes of grace; otherwise the file would stay for being recent, whether named
  // or not.
  minutes.passed = 60
  records.removeProject("p")
  await files.removeUnused()
  expect(records.find(photos, first.id)).toBeUndefined()
  expect(kept()).toBe(1)

  records.update(photos, second.id, { file: null })
  await files.removeUnused()
  expect(kept()).toBe(0)
})

test("a file saved again while its last record goes is there for the next one", async () => {
  const { records, files } = openStore()
  const { id } = records.create(photos, { file: files.save(photo) })
  // No record holds this second save yet. The clock has not moved, so the grace time protects the
  // file once the first record is gone.
  const savedAgain = files.save(photo)
  records.remove(photos, id)
  await files.removeUnused()
  expect(files.read(savedAgain).bytes).toEqual(photo.bytes)
})

test("a file cut while it arrives leaves nothing, and a whole one the same as if it came at once", async () => {
  const { files, kept } = openStore()
  async function* pieces(isCut: boolean) {
    yield photo.bytes.subarray(0, 3)
    // Three of the six bytes are already sent by then, so there is a begun draft to clear away.
    if (isCut) throw new Error("the page left")
    yield photo.bytes.subarray(3)
  }
  await expect(files.receive(photo.name, photo.type, pieces(true))).rejects.toThrow("the page left")
  expect(kept()).toBe(0)
  expect(await files.receive(photo.name, photo.type, pieces(false))).toEqual(files.save(photo))
  expect(kept()).toBe(1)
})
