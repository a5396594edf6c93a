/** `./test`: every check in turn, then one line with the count of all. */
import { spawnSync } from "node:child_process"
import { mkdtempSync, readFileSync, rmSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { findProgram, installDebianPackages } from "./systemPackages.ts"

/**
 * The first argument picks one check or suite, and the rest go to vitest as file filters: `./test
 * unit common/a` gives `only` = `unit` and `paths` = [`common/a`]. Without arguments everything
 * runs.
 */
const [only, ...paths] = process.argv.slice(2)
const reports = mkdtempSync(join(tmpdir(), "orvel-test-"))
let passed = 0
let failed = 0

function run(command: string, ...values: string[]): boolean {
  // The status is null when the command can't start or is ended by a signal, which counts as a
  // failure too.
  return spawnSync(command, values, { stdio: ["ignore", "inherit", "inherit"] }).status === 0
}

/**
 * Counts one for the whole command, however many errors it prints, whereas a suite adds its number
 * of tests.
 */
function check(name: string, command: string, ...values: string[]): void {
  if (only && only !== name) return
  console.log(`\n— ${name}`)
  if (run(command, ...values)) passed++
  else failed++
}

function suite(name: "unit" | "application"): void {
  if (only && only !== name) return
  console.log(`\n— ${name}`)
  const report = join(reports, `${name}.json`)
  const isClean = run(
    "vitest",
    "run",
    `--project=${name}`,
    "--reporter=dot",
    "--reporter=json",
    `--outputFile.json=${report}`,
    ...paths,
  )
  try {
    // Parsed before either counter moves, so a missing or unreadable report adds exactly one
    // failure.
    const counts = JSON.parse(readFileSync(report, "utf8")) as {
      numPassedTests: number
      numFailedTests: number
    }
    passed += counts.numPassedTests
    // A file that doesn't load fails the run without failing a test.
    failed += isClean ? counts.numFailedTests : Math.max(1, counts.numFailedTests)
  } catch {
    failed++
  }
}

/**
 * One program found is enough for its entry: with `google-chrome` on PATH, `chromium` isn't
 * installed.
 */
const needed = [
  { programs: ["chromium", "google-chrome", "microsoft-edge"], packages: ["chromium"] },
  { programs: ["Xvfb"], packages: ["xvfb"] },
  { programs: ["pdftotext"], packages: ["poppler-utils"] },
  { programs: ["dbus-run-session"], packages: ["dbus"] },
  { programs: ["gnome-keyring-daemon"], packages: ["gnome-keyring"] },
].filter(({ programs }) => !findProgram(programs))
// The answer is ignored: where packages can't be installed, the checks run all the same.
if (needed.length > 0) installDebianPackages(needed.flatMap(({ packages }) => packages))

check("types", "tsc", "--noEmit")
check("lint", "oxlint")
suite("unit")
// Only the application suite needs the build, which must be finished before it starts.
if (!only || only === "application") {
  const { buildChanged } = await import("./build.ts")
  await buildChanged()
}
suite("application")

rmSync(reports, { recursive: true, force: true })
console.log(`\n${passed} passed, ${failed} failed`)
process.exitCode = failed > 0 ? 1 : 0
