/*
 * Runs the server script as a real process, to check what only a process can show: writes that
 * survive a kill, a clean stop and the exit on a taken port. The helpers dataFolder and start
 * register their own cleanup, so they must be called within a test. Waiting for a start is left to
 * call, which tries until it gets an answer.
 */
import { type ChildProcess, spawn } from "node:child_process"
import { once } from "node:events"
import { existsSync, mkdtempSync, rmSync } from "node:fs"
import { createServer } from "node:net"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { text } from "node:stream/consumers"
import { expect, onTestFinished, test } from "vitest"
import { freePort } from "#shell/testing/layOutBuild.ts"

function dataFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "orvel-server-"))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
  return folder
}

function start(folder: string, port: number): ChildProcess {
  // The secret set in this environment has to match the header that call sends.
  const child = spawn(process.execPath, [join(import.meta.dirname, "server.ts")], {
    env: { ...process.env, PORT: String(port), ORVEL_BOITE_NOIRE: folder, ORVEL_SHELL_SECRET: "secret" },
  })
  onTestFinished(() => void child.kill("SIGKILL"))
  return child
}

async function listenSomewhere() {
  const server = createServer().listen(0, "127.0.0.1")
  // Port 0 lets the system choose, and the chosen number can be read only once the server listens.
  await once(server, "listening")
  return { server, port: (server.address() as { port: number }).port }
}

/** Answers once the service does. */
async function call(port: number, path: string, init: RequestInit = {}): Promise<Response> {
  for (;;) {
    const answer = await fetch(`http://127.0.0.1:${port}${path}`, {
      ...init,
      headers: { "x-orvel-shell": "secret" },
    }).catch(() => null)
    // Only a failed connection is tried again; an answer with an error status is returned as it
    // is.
    if (answer) return answer
    await new Promise((resolve) => setTimeout(resolve, 10))
  }
}

test("an answered write outlives a kill, and its repeat creates nothing", async () => {
  const port = await freePort()
  const folder = dataFolder()
  // The same body, with the same clientKey, is sent again after the restart.
  const creation = { method: "POST", body: JSON.stringify({ name: "Halle des sports", clientKey: "cle" }) }

  const first = start(folder, port)
  const created = await (await call(port, "/api/moex/projects", creation)).json()
  first.kill("SIGKILL")
  // The first process must be gone before the second can take the same port.
  await once(first, "exit")

  const second = start(folder, port)
  expect((await call(port, "/api/health")).status).toBe(200)
  expect(await (await call(port, "/api/moex/projects")).json()).toEqual([created])
  expect(await (await call(port, "/api/moex/projects", creation)).json()).toMatchObject({ id: created.id })
  expect(await (await call(port, "/api/moex/projects")).json()).toHaveLength(1)

  second.kill("SIGTERM")
  // Code 0 without a signal means that the process ended itself, instead of being ended by
  // SIGTERM.
  expect(await once(second, "exit")).toEqual([0, null])
  // A clean end leaves one whole database behind.
  expect(existsSync(join(folder, "orvel.db-wal"))).toBe(false)
})

test("a port already taken ends the process with its reason", async () => {
  const { server, port } = await listenSomewhere()
  onTestFinished(() => void server.close())
  const child = start(dataFolder(), port)
  // Both are awaited together, so the exit cannot go unnoticed while the output is still being
  // read.
  const [reason, [code]] = await Promise.all([text(child.stderr!), once(child, "exit")])
  expect(reason).toMatch(/^Failed to start server: .*EADDRINUSE/)
  expect(code).toBe(1)
})
