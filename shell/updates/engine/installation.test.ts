/*
 * Checks on real folders which versions survive a start, and which exit code an early end gets.
 * Both tests lay out `versions/` and the pointer by hand, and use an emitter with an exit code in
 * place of the process.
 */
import { EventEmitter } from "node:events"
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
  // Without the pointer file, the folders alone don't make an installation.
  expect(findInstallation(resourcesOf("1.0.0"))).toBeNull()
  writeFileSync(pointer, "1.1.0\n1.0.0\n")

  const installation = findInstallation(resourcesOf("1.1.0"))!
  const host = Object.assign(new EventEmitter(), { exitCode: 0 })
  installation.expectStart(host)
  // Confirmed before the exit, so the code stays 0. The pointer loses its second line, but the
  // folder of 1.0.0 stays for now.
  installation.confirmStart()
  host.emit("exit")
  expect(host.exitCode).toBe(0)
  expect(readFileSync(pointer, "utf8")).toBe("1.1.0\n")
  expect(existsSync(resourcesOf("1.0.0"))).toBe(true)
  // This start finds a single line in the pointer and removes the other folders, the unfinished
  // `.arriving` among them. That goes on in the background, hence the wait.
  findInstallation(resourcesOf("1.1.0"))!.confirmStart()
  await vi.waitFor(() => expect(readdirSync(versions)).toEqual(["1.1.0"]))
})

test("an orderly end before any window is a failure to start", () => {
  const root = temporaryFolder()
  const resources = join(root, "versions/1.1.0/resources")
  mkdirSync(resources, { recursive: true })
  writeFileSync(join(root, "version"), "1.1.0\n1.0.0\n")
  const host = Object.assign(new EventEmitter(), { exitCode: 0 })
  findInstallation(resources)!.expectStart(host)
  // Nothing confirmed the start, so even an exit code of 0 turns into 1.
  host.emit("exit")
  expect(host.exitCode).toBe(1)
})
