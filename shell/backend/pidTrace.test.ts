/*
 * Checks the pid trace against real processes: which ones `faucherOrphelin` stops, which it
 * spares, and when the file is erased. `startProcess` supplies a living target and `recordedIn` a
 * trace with chosen content.
 */
import { spawn } from "node:child_process"
import { once } from "node:events"
import { existsSync, readFileSync, utimesSync, writeFileSync } from "node:fs"
import { join } from "node:path"
import { expect, it, onTestFinished } from "vitest"
import { temporaryFolder } from "../testing/temporaryFolder.ts"
import { estVivant, faucherOrphelin, lirePid, noterPid, oublierPidSiMort } from "./pidTrace.ts"

async function startProcess(onTerminate: string): Promise<number> {
  // The text is printed after the SIGTERM handler is set, so waiting for it ensures that the
  // handler is in place. An empty handler makes the process ignore the request.
  const program = `process.on("SIGTERM", () => { ${onTerminate} }); setInterval(() => {}, 1000); console.log("là")`
  const child = spawn(process.execPath, ["-e", program], { stdio: ["ignore", "pipe", "ignore"] })
  onTestFinished(() => void child.kill("SIGKILL"))
  await once(child.stdout, "data")
  return child.pid!
}

function recordedIn(content: string): string {
  const path = join(temporaryFolder(), "backend.pid")
  writeFileSync(path, content)
  return path
}

/**
 * The process that ignores SIGTERM is killed after 300 ms instead of the default 5 s.
 */
const quiet = { log: () => {}, delaiMs: 300 }

it.each([
  { name: "ends when asked", onTerminate: "process.exit()" },
  { name: "ignores the request", onTerminate: "" },
])("stops an orphan that $name, then forgets it", async ({ onTerminate }) => {
  const pid = await startProcess(onTerminate)
  const cheminPid = recordedIn("")
  noterPid(cheminPid, pid)
  // The process is alive, so its trace must stay.
  expect(oublierPidSiMort(cheminPid)).toBe(false)
  expect(readFileSync(cheminPid, "utf8")).toBe(String(pid))

  expect(await faucherOrphelin({ cheminPid, ...quiet })).toEqual({ tue: true, pid })
  expect(estVivant(pid)).toBe(false)
  expect(existsSync(cheminPid)).toBe(false)
})

it("leaves alone a stranger that was given the recorded number later", async () => {
  const pid = await startProcess("process.exit()")
  const cheminPid = recordedIn(String(pid))
  // Dated 86,400 s back, the trace is far older than the process, well beyond the 2 s of
  // tolerance.
  const yesterday = Date.now() / 1000 - 86_400
  utimesSync(cheminPid, yesterday, yesterday)

  expect(await faucherOrphelin({ cheminPid, ...quiet })).toEqual({ tue: false, pid: 0 })
  expect(estVivant(pid)).toBe(true)
  expect(existsSync(cheminPid)).toBe(false)
})

// "0" passes the digits test but is never a living pid; the others fail the pattern.
it.each(["", "0", "-4", "12abc", "1.5"])("reads « %s » as no trace, and clears it", async (content) => {
  const cheminPid = recordedIn(content)
  expect(lirePid(cheminPid)).toBe(0)
  expect(await faucherOrphelin({ cheminPid, ...quiet })).toEqual({ tue: false, pid: 0 })
  expect(existsSync(cheminPid)).toBe(false)
})
