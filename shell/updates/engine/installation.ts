import { existsSync, readFileSync, renameSync, writeFileSync } from "node:fs"
import { mkdir, open, readdir, rename, rm } from "node:fs/promises"
import { basename, dirname, join } from "node:path"

/**
 * Where the application is installed: `versions/` holds each version whole, and the file `version` names the one that
 * the launcher starts. Until that one has opened, a second line names the version to go back to.
 */
export interface Installation {
  /** From now on, ending without having opened is a failure to start, however orderly. */
  expectStart(host: EndingProcess): void
  /** The running version has opened: the launcher needs no way back any more. */
  confirmStart(): void
  /** `bring` fills an empty folder: whole, it becomes the version's own; otherwise it goes. */
  receive(version: string, bring: (folder: string) => Promise<void>): Promise<void>
  /** In one step, for the next start. Synchronous: the process is about to end. */
  switchTo(version: string): void
}

export interface EndingProcess {
  once(event: "exit", listener: () => void): unknown
  exitCode?: NodeJS.Process["exitCode"]
}

/** None when the application doesn't lie in an installation. */
export function findInstallation(resources: string): Installation | null {
  const running = basename(dirname(resources))
  const versions = dirname(dirname(resources))
  const pointer = join(dirname(versions), "version")
  if (basename(versions) !== "versions" || !existsSync(pointer)) return null
  let hasOpened = false
  let cleaning: Promise<unknown> = Promise.resolve()

  function point(...lines: string[]): void {
    const draft = `${pointer}.new`
    writeFileSync(draft, lines.map((line) => `${line}\n`).join(""), { flush: true })
    renameSync(draft, pointer)
  }

  async function removeOthers(): Promise<void> {
    const names = await readdir(versions)
    const others = names.filter((name) => name !== running)
    await Promise.all(others.map((name) => rm(join(versions, name), { recursive: true, force: true })))
  }

  return {
    expectStart(host) {
      host.once("exit", () => {
        if (!hasOpened) host.exitCode ||= 1
      })
    },

    confirmStart() {
      hasOpened = true
      const [current, previous] = readFileSync(pointer, "utf8").trim().split("\n")
      if (current !== running) return
      // The version before goes at the next start only: what it left running may still need its files.
      if (previous) point(running)
      else cleaning = removeOthers().catch(() => {})
    },

    async receive(version, bring) {
      await cleaning
      const arriving = join(versions, ".arriving")
      await rm(arriving, { recursive: true, force: true })
      await mkdir(arriving)
      try {
        await bring(arriving)
        await writeOut(arriving)
        await rm(join(versions, version), { recursive: true, force: true })
        await rename(arriving, join(versions, version))
      } catch (error) {
        await rm(arriving, { recursive: true, force: true })
        throw error
      }
    },

    switchTo: (version) => point(version, running),
  }
}

/** A power cut right after the switch must not leave empty files behind. */
async function writeOut(folder: string): Promise<void> {
  for (const entry of await readdir(folder, { recursive: true, withFileTypes: true })) {
    if (!entry.isFile()) continue
    const file = await open(join(entry.parentPath, entry.name), "r+")
    await file.sync().finally(() => file.close())
  }
}
