/*
 * Checks on real files that an identity outlasts writing, changes with replacement and is null
 * where no file lies.
 */
import { appendFileSync, renameSync, writeFileSync } from "node:fs"
import { join } from "node:path"
import { expect, it } from "vitest"
import { temporaryFolder } from "#shell/testing/temporaryFolder.ts"
import { identite } from "./fileIdentity.ts"

it("tells a replaced file from one that was written into, also when it takes a number that was freed", async () => {
  const file = join(temporaryFolder(), "a.xlsx")
  writeFileSync(file, "a")
  const first = await identite(file)
  appendFileSync(file, "b")
  expect(await identite(file)).toBe(first)

  // Twice, since the second copy may get the inode number that the first replacement freed; its
  // birth date still differs.
  for (let count = 0; count < 2; count += 1) {
    writeFileSync(`${file}.tmp`, "ab")
    renameSync(`${file}.tmp`, file)
    expect(await identite(file)).not.toBe(first)
  }
  expect(await identite(`${file}.tmp`)).toBe(null)
})
