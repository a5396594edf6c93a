/*
 * Takes the lock on real sockets, with both instances in one process.
 */
import { mkdtempSync, rmSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { afterAll, expect, test, vi } from "vitest"
import { lockAddress, takeInstanceLock } from "./instanceLock.ts"

const root = mkdtempSync(join(tmpdir(), "orvel-verrou-"))
afterAll(() => rmSync(root, { recursive: true }))

// The long name alone is 191 bytes, past the limit of 90, so this case uses the hashed address in
// the temporary folder.
test.each([["court"], ["un dossier au nom bien trop long pour un socket ".repeat(4).trim()]])(
  "one instance a folder, and the first hears the second: %s",
  async (name) => {
    const folder = join(root, name)
    const onOther = vi.fn()
    expect(await takeInstanceLock(folder, onOther)).toBe(true)
    expect(await takeInstanceLock(folder, () => {})).toBe(false)
    await vi.waitFor(() => expect(onOther).toHaveBeenCalledOnce())
    expect(await takeInstanceLock(`${folder} voisin`, () => {})).toBe(true)
    // The long name's socket lies outside root, so removing root wouldn't take it away.
    for (const locked of [folder, `${folder} voisin`])
      rmSync(lockAddress(locked, process.platform), { force: true })
  },
)
