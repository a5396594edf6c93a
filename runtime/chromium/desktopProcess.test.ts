/*
 * Runs the desktop program as a real child process and judges it by the lines it prints, its exit
 * code and the browser processes found in the system's list. The temporary folder ties these
 * together: it is the program's argument, and the mark by which its browsers are found.
 */
import { execFileSync, spawn } from "node:child_process"
import { mkdtempSync, rmSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { fileURLToPath } from "node:url"
import { afterEach, beforeEach, expect, test } from "vitest"
import { eventually } from "../testing/chromiumTestApplication.ts"

const PROGRAM = fileURLToPath(new URL("../testing/desktopProcess.ts", import.meta.url))

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "orvel-processus-"))
})
afterEach(() => {
  // A failed test can leave browsers running, and they would go on using the folder that is
  // removed next.
  for (const { pid } of browserProcesses()) process.kill(pid, "SIGKILL")
  rmSync(folder, { recursive: true, force: true, maxRetries: 5, retryDelay: 100 })
})

function startDesktop() {
  const child = spawn(process.execPath, [PROGRAM, folder], { stdio: ["ignore", "pipe", "inherit"] })
  const said: string[] = []
  // One chunk can carry several lines.
  child.stdout.on("data", (text: Buffer) => said.push(...text.toString().trim().split("\n")))
  // Listened to from the start, so an exit before the test awaits it isn't missed. Death by a
  // signal gives null.
  const ended = new Promise<number | null>((resolve) => child.on("exit", resolve))
  return {
    child,
    said,
    ended,
    says: (text: string) => eventually(() => expect(said).toContain(text)),
  }
}

function browserProcesses(): { pid: number; command: string }[] {
  return execFileSync("ps", ["-eo", "pid=,args="], { encoding: "utf8" })
    .split("\n")
    .filter((line) => line.includes(`--user-data-dir=${folder}`))
    .map((line) => ({ pid: Number.parseInt(line, 10), command: line }))
}

test("a second instance ends and the first hears it; a killed one leaves no browser and no lock behind", async () => {
  const first = startDesktop()
  await first.says("ouverte")
  const second = startDesktop()
  expect(await second.ended).toBe(0)
  expect(second.said).toContain("déjà ouverte")
  await first.says("une autre instance")

  // SIGKILL gives the process no chance to close its browser or remove its socket.
  first.child.kill("SIGKILL")
  const next = startDesktop()
  await next.says("ouverte")
  next.child.kill("SIGTERM")
  expect(await next.ended).toBe(0)
  expect(browserProcesses()).toEqual([])
})

test("a browser that crashes is reported, and the application ends", async () => {
  const desktop = startDesktop()
  await desktop.says("ouverte")
  // Chromium's child processes carry a --type= switch; its main process has none.
  const browser = browserProcesses().find(({ command }) => !command.includes("--type="))
  process.kill(browser!.pid, "SIGSEGV")
  expect(await desktop.ended).toBe(0)
  expect(desktop.said).toEqual(["ouverte", expect.stringMatching(/^fin anormale browser SIG/), "fermeture"])
})
