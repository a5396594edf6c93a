/*
 * Runs the launcher against real child processes and real local ports, each launcher on a
 * temporary folder of its own. `launcherFor` assembles it with a fake runtime and registers its
 * stop; `occupiedPort` plays another program already listening. The cases then look at what a
 * start leaves behind: the port returned, the `backend.pid` trace, the log lines gathered in
 * memory, and the falls that `lire` reads back from the user data folder.
 */
import { existsSync, readFileSync } from "node:fs"
import { createServer } from "node:http"
import { join } from "node:path"
import { expect, it, onTestFinished, vi } from "vitest"
import { createFakeRuntime } from "#runtime/testing/fakeRuntime.ts"
import { lire } from "../crash-recorder/blackBox.ts"
import { freePort, HEALTHY_BACKEND, layOutBuild } from "../testing/layOutBuild.ts"
import { temporaryFolder } from "../testing/temporaryFolder.ts"
import type { LogLevel } from "./journal.ts"
import { createLauncher } from "./launcher.ts"

interface Situation {
  backend?: string | null
  packaged?: boolean
  port?: number
}

async function launcherFor({ backend = HEALTHY_BACKEND, packaged = true, port }: Situation = {}) {
  const folder = temporaryFolder()
  const lines: string[] = []
  const { application } = createFakeRuntime({
    packaged,
    folders: { userData: folder, resources: layOutBuild(folder, backend) },
  })
  // The reference reader always rejects here, so the cases that start a backend also show that a
  // start goes on without it.
  const launcher = createLauncher({
    application,
    journal: {
      log: (level: LogLevel, ...texts) => lines.push([level, ...texts].join(" ")),
      ouEstLeJournal: () => null,
    },
    preferredPort: port ?? (await freePort()),
    referenceReader: { startReferenceBridge: () => Promise.reject(new Error("absent")) },
    prepareEnvironment: async () => (chosen) => ({ PORT: String(chosen), HOSTNAME: "127.0.0.1" }),
  })
  // Brutal, and registered here rather than at the end of a case, so that a failed expectation
  // leaves no backend running.
  onTestFinished(() => launcher.stopBackend(true))
  return { launcher, folder, lines, trace: join(folder, "backend.pid") }
}

/** A program that holds a port: healthy, frozen, or answering that it isn't ready. */
async function occupiedPort(status: number | null): Promise<number> {
  const port = await freePort()
  const server = createServer((_request, response) => {
    // With a null status the request is accepted and never answered, which is how a frozen program
    // looks from outside.
    if (status !== null) response.writeHead(status).end()
  }).listen(port, "127.0.0.1")
  // The unanswered requests of the frozen case would keep their connections open, so these are cut
  // before the server closes.
  onTestFinished(() => {
    server.closeAllConnections()
    server.close()
  })
  await vi.waitUntil(() => server.listening)
  return port
}

it("starts the backend, leaves its trace while it lives, and stops it", async () => {
  const { launcher, folder, trace } = await launcherFor()
  const port = await launcher.startBackend()
  expect(launcher.BACKEND_PORT).toBe(port)
  expect(Number(readFileSync(trace, "utf8"))).toBeGreaterThan(0)

  launcher.stopBackend()
  // `stopBackend` only sends the signal; the trace goes when the exit is noticed, so its absence
  // tells that the process has ended.
  await vi.waitUntil(() => !existsSync(trace))
  await expect(fetch(`http://127.0.0.1:${port}/api/health`)).rejects.toThrow()
  // A stop that was asked for is not a fall, and nothing is recorded.
  expect(lire(folder)).toEqual([])
})

it.each([
  { way: "by itself", end: "/end?code=1", line: { raison: "arret", code: 1 } },
  { way: "by a signal", end: null, line: { raison: "SIGKILL" } },
])("records the fall of a backend that ended $way", async ({ end, line }) => {
  const { launcher, folder, trace } = await launcherFor()
  const port = await launcher.startBackend()
  // The answer may be cut off by the very exit it asks for, so a failed fetch is accepted.
  if (end) await fetch(`http://127.0.0.1:${port}${end}`).catch(() => {})
  else process.kill(Number(readFileSync(trace, "utf8")), "SIGKILL")
  // The launcher records the fall before it erases the trace: once the trace is gone, the record
  // can be read.
  await vi.waitUntil(() => !existsSync(trace))
  expect(lire(folder)).toEqual([{ quoi: "serveur", ...line, quand: expect.any(String) }])
})

it("fails at once, with its last words, when the backend ends before it is ready", async () => {
  const { launcher, folder } = await launcherFor({
    backend: `console.error("Error: listen EADDRINUSE 127.0.0.1\\n    at net.js"); process.exitCode = 3`,
  })
  // The pattern ends right after the address: only the first line of the error output is quoted,
  // without the stack.
  await expect(launcher.startBackend()).rejects.toThrow(
    /^Le serveur local de Orvel s'est arrêté au démarrage \(code 3\)\. Cause : Error: listen EADDRINUSE 127\.0\.0\.1$/,
  )
  // It was never ready, so its end is reported by the rejection alone.
  expect(lire(folder)).toEqual([])
})

it.each([
  { holder: "healthy", status: 200, line: "repli" },
  { holder: "unready", status: 503, line: "(muet) — repli" },
])("never reuses the port of a $holder program", async ({ status, line }) => {
  const port = await occupiedPort(status)
  const { launcher, lines } = await launcherFor({ port })
  const chosen = await launcher.startBackend()
  // The search begins one above the preferred port, hence strictly greater.
  expect(chosen).toBeGreaterThan(port)
  expect(launcher.BACKEND_PORT).toBe(chosen)
  expect(lines.find((text) => text.includes(`port ${port} tenu par un autre programme`))).toContain(line)
})

it("says which script is missing", async () => {
  const { launcher, folder } = await launcherFor({ backend: null })
  const script = join(folder, "build/resources/api-standalone/apps/api/server.js")
  await expect(launcher.startBackend()).rejects.toThrow(`Serveur embarqué introuvable : ${script}`)
})

it("from the sources, takes the backend that was started by hand and starts none", async () => {
  const port = await occupiedPort(200)
  const { launcher, trace } = await launcherFor({ packaged: false, port })
  await expect(launcher.startBackend()).resolves.toBe(port)
  expect(existsSync(trace)).toBe(false)

  const absent = await launcherFor({ packaged: false })
  await expect(absent.launcher.startBackend()).rejects.toThrow("Backend local absent sur :")
  // The port accepts connections, so it counts as taken, but the health request gets no answer and
  // the start is refused.
  const frozen = await launcherFor({ packaged: false, port: await occupiedPort(null) })
  await expect(frozen.launcher.startBackend()).rejects.toThrow("occupé par un programme qui ne répond pas")
})

// Each value fails a different test of `isPort`: not an integer, not above 0, beyond 65535.
// `launcherFor` passes them through because `??` replaces only null and undefined.
it.each([Number.NaN, 0, 70_000])("refuses %s as a port", async (port) => {
  const { launcher } = await launcherFor({ port })
  await expect(launcher.startBackend()).rejects.toThrow("ORVEL_BRISAL_PORT")
})
