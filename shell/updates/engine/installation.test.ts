import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from "node:fs"
import { join } from "node:path"
import { expect, test, vi } from "vitest"
import { temporaryFolder } from "../../testing/temporaryFolder.ts"
import { findInstallation } from "./installation.ts"

test("keeps the version before until the start after the next", async () => {
  const root = temporaryFolder()
  const pointer = join(root, "version")
  const versions = join(root, "versions")
  const resourcesOf = (version: string) => join(versions, version, "resources")
  for (const version of ["1.0.0", "1.1.0", ".arriving"]) mkdirSync(resourcesOf(version), { recursive: true })
  expect(findInstallation(resourcesOf("1.0.0"))).toBeNull()
  writeFileSync(pointer, "1.1.0\n1.0.0\n")

  findInstallation(resourcesOf("1.1.0"))!.confirmStart()
  expect(readFileSync(pointer, "utf8")).toBe("1.1.0\n")
  expect(existsSync(resourcesOf("1.0.0"))).toBe(true)
  findInstallation(resourcesOf("1.1.0"))!.confirmStart()
  await vi.waitFor(() => expect(readdirSync(versions)).toEqual(["1.1.0"]))
})
