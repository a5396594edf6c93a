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

test("a file stays while a record names it, and goes with the last one", () => {
  const folder = mkdtempSync(join(tmpdir(), "orvel-files-"))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const minutes = { passed: 0 }
  const now = () => new Date(Date.now() + minutes.passed * 60_000)
  const database = new Database(":memory:", [{ name: "photos", schema: [photos] }])
  const records = new Records(database, "firm", now)
  const files = new FileStore(folder, database, now)
  const kept = () =>
    readdirSync(folder, { recursive: true, withFileTypes: true }).filter((e) => e.isFile()).length

  const first = records.create(photos, { file: files.save(photo) }, { project: "p" })
  const second = records.create(photos, { file: files.save({ ...photo, name: "copie.jpg" }) })
  expect(kept()).toBe(1)
  expect(files.read(second.file!)).toEqual({ ...photo, name: "copie.jpg" })

  minutes.passed = 60
  records.removeProject("p")
  files.removeReleased()
  expect(records.find(photos, first.id)).toBeUndefined()
  expect(kept()).toBe(1)

  records.update(photos, second.id, { file: null })
  files.removeReleased()
  expect(kept()).toBe(0)
})

test("a file saved again while its last record goes is there for the next one", () => {
  const folder = mkdtempSync(join(tmpdir(), "orvel-files-"))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const database = new Database(":memory:", [{ name: "photos", schema: [photos] }])
  const records = new Records(database, "firm", () => new Date())
  const files = new FileStore(folder, database, () => new Date())
  const { id } = records.create(photos, { file: files.save(photo) })
  const savedAgain = files.save(photo)
  records.remove(photos, id)
  files.removeReleased()
  expect(files.read(savedAgain).bytes).toEqual(photo.bytes)
})
