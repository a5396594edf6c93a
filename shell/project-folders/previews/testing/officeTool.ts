import { readFileSync, writeFileSync } from "node:fs"
import { join, resolve } from "node:path"
import { expect, onTestFinished } from "vitest"
import { estVivant } from "#shell/backend/pidTrace.ts"
import { temporaryFolder } from "#shell/testing/temporaryFolder.ts"

const STAND_IN = resolve(import.meta.dirname, "../../../../tests/stand-ins/officecli/officecli.ts")

export interface InstalledTool {
  path: string
  /** The process numbers of those it was started as, oldest first. */
  started(): number[]
  running(): number[]
}

/** The body of a shell script that becomes the tool. */
export const WORKING_TOOL = `exec "${process.execPath}" "${STAND_IN}" "$@"`

/** The office-document tool, or a shell script in its place. None of its processes may outlive the test. */
export function installOfficeTool(script = WORKING_TOOL): InstalledTool {
  const folder = temporaryFolder()
  const path = join(folder, "officecli")
  const trace = join(folder, "started")
  writeFileSync(trace, "")
  writeFileSync(path, `#!/bin/sh\necho $$ >> "${trace}"\n${script}\n`, { mode: 0o755 })
  const started = () => readFileSync(trace, "utf8").split("\n").filter(Boolean).map(Number)
  const running = () => started().filter(estVivant)
  onTestFinished(() => expect.poll(running).toEqual([]))
  return { path, started, running }
}
