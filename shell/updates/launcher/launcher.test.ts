/*
 * Runs the real shell launcher on small scripts that take the place of each version's `node`.
 * `start` lays out an installation in a temporary folder, launches it once and returns the exit
 * code, the versions started in order and the final pointer. The table pairs a pointer and its
 * scripts with these three results, and is skipped on Windows.
 */
import { spawnSync } from "node:child_process"
import { copyFileSync, mkdirSync, readFileSync, symlinkSync, writeFileSync } from "node:fs"
import { join } from "node:path"
import { expect, test } from "vitest"
import { temporaryFolder } from "../../testing/temporaryFolder.ts"

/** Each version is a small script in place of its Node; they note who was started, and with what. */
function start(pointer: string, versions: Record<string, string>) {
  // The space here, like the one in `un plan.pdf`, breaks a launcher that forgets to quote.
  const root = join(temporaryFolder(), "Mes applications")
  const launcher = join(root, "orvel")
  for (const [version, script] of Object.entries(versions)) {
    mkdirSync(join(root, "versions", version), { recursive: true })
    // The script moves to the root first, so that `started` and `version` are the files there.
    // `$2` is the argument after the first one that the launcher gives to `node`.
    const node = `#!/bin/sh\ncd "${root}"\necho "${version} $2" >>started\n${script}\n`
    writeFileSync(join(root, "versions", version, "node"), node, { mode: 0o755 })
  }
  writeFileSync(join(root, "version"), pointer)
  copyFileSync(join(import.meta.dirname, "orvel.sh"), launcher)
  // Started through a link, the launcher has to find its folder from the file that the link leads
  // to.
  symlinkSync(launcher, join(root, "link"))
  const { status } = spawnSync(join(root, "link"), ["un plan.pdf"])
  const read = (name: string) => readFileSync(join(root, name), "utf8").trim().replaceAll("\n", ", ")
  // Only the whole argument is taken out: split at its space, it would leave ` un` behind and fail
  // the comparison.
  return { status, started: read("started").replaceAll(" un plan.pdf", ""), pointer: read("version") }
}

/**
 * Leaves the pointer as a confirmed start does, with one line, so there is nothing to go back to.
 */
const opened = "echo 2.0.0 >version"

// A failure leads back only when the pointer had a second line at the start and still has it. In
// the last row that line appears during the run: the crash is that of 2.0.0, so 3.0.0 keeps its
// place in the pointer without having been tried.
test.skipIf(process.platform === "win32").each([
  [
    "a version that works",
    "2.0.0\n1.0.0\n",
    { "2.0.0": "exit 0" },
    { status: 0, started: "2.0.0", pointer: "2.0.0, 1.0.0" },
  ],
  [
    "a new version that fails",
    "2.0.0\n1.0.0\n",
    { "2.0.0": "exit 1", "1.0.0": "exit 0" },
    { status: 0, started: "2.0.0, 1.0.0", pointer: "1.0.0" },
  ],
  [
    "a new version that is killed",
    "2.0.0\n1.0.0\n",
    { "2.0.0": "kill -9 $$", "1.0.0": "exit 3" },
    { status: 3, started: "2.0.0, 1.0.0", pointer: "1.0.0" },
  ],
  [
    "a crash once it had opened",
    "2.0.0\n1.0.0\n",
    { "2.0.0": `${opened}; exit 7` },
    { status: 7, started: "2.0.0", pointer: "2.0.0" },
  ],
  [
    "a crash with nothing to go back to",
    "2.0.0\n",
    { "2.0.0": "exit 7" },
    { status: 7, started: "2.0.0", pointer: "2.0.0" },
  ],
  [
    "an installation",
    "2.0.0\n",
    { "2.0.0": 'printf "3.0.0\\n2.0.0\\n" >version; exit 75', "3.0.0": "exit 0" },
    { status: 0, started: "2.0.0, 3.0.0", pointer: "3.0.0, 2.0.0" },
  ],
  [
    "a crash after an installation",
    "2.0.0\n",
    { "2.0.0": 'printf "3.0.0\\n2.0.0\\n" >version; exit 1' },
    { status: 1, started: "2.0.0", pointer: "3.0.0, 2.0.0" },
  ],
])("%s", (_case, pointer, versions, expected) => {
  expect(start(pointer, versions as Record<string, string>)).toEqual(expected)
})
