/*
 * Sends real HTTP requests to a bridge on a free port of this machine, and checks who is refused,
 * what is answered, the size limit and restarting. `askBridge` is given only the headers that a
 * test changes. `lines` collects the bridge's log, which also tells when it is ready for
 * connections.
 */
import { afterEach, beforeEach, expect, it } from "vitest"
import { askBridge, freePort, signedInCaller } from "../testing/localBackend.ts"
import { BridgeRefusal } from "./bridgeAnswer.ts"
import { type BridgeServer, createBridgeServer } from "./bridgeServer.ts"
import { parseBody } from "./requestBody.ts"

let port = 0
let bridge: BridgeServer
let lines: string[] = []

beforeEach(async () => {
  port = await freePort()
  lines = []
  bridge = createBridgeServer({
    name: "essai-bridge",
    port,
    isMailCallerAllowed: signedInCaller().isMailCallerAllowed,
    async answer(request) {
      if (request.url === "/refus") throw new BridgeRefusal(410, { error: "Périmé", code: "CODE" })
      return { size: JSON.stringify(await parseBody(request)).length }
    },
    log: (line) => lines.push(line),
  })
  await listening()
})
afterEach(() => bridge.stop())

async function listening() {
  // `start` returns before the port is open, so the log line is the signal to go on.
  bridge.start()
  await expect.poll(() => lines).toContain(`[essai-bridge] Listening on http://127.0.0.1:${port}`)
}

// The headers are functions because this table is built before `beforeEach` sets `port`.
it.each([
  ["the address without its port", () => ({ Host: "127.0.0.1" })],
  ["another port", () => ({ Host: `127.0.0.1:${port + 1}` })],
  ["an upper-case host", () => ({ Host: `LOCALHOST:${port}` })],
  ["a page of another origin", () => ({ Origin: "http://127.0.0.1:3847" })],
  ["no origin", () => ({ Origin: undefined })],
  ["no capability", () => ({ "x-orvel-mail-capability": undefined })],
  ["another user", () => ({ "x-orvel-mail-owner": Buffer.from('["cabinet","marc"]').toString("base64url") })],
])("refuses %s, without reading the request", async (_, headers) => {
  for (const method of ["POST", "OPTIONS"]) {
    // The body is broken JSON: had the POST been parsed, the answer would be 500 and not 403.
    const reply = await askBridge(port, method, "/", "{", headers())
    expect([reply.status, reply.text]).toEqual([403, '{"error":"Forbidden"}'])
    expect(reply.headers["access-control-allow-origin"]).toBeUndefined()
  }
})

it("answers the local backend in JSON, under both names of this machine", async () => {
  for (const Host of [`127.0.0.1:${port}`, `localhost:${port}`]) {
    const reply = await askBridge(port, "POST", "/", undefined, { Host })
    expect([reply.status, reply.text]).toEqual([200, '{"size":2}'])
    expect(reply.headers).toMatchObject({
      "content-type": "application/json",
      "access-control-allow-origin": "http://localhost:3847",
    })
  }
  expect((await askBridge(port, "OPTIONS", "/")).status).toBe(204)
  const refused = await askBridge(port, "POST", "/refus")
  expect([refused.status, refused.body]).toEqual([410, { error: "Périmé", code: "CODE" }])
  expect((await askBridge(port, "POST", "/", "{")).status).toBe(500)
})

it("takes 40 MiB of attachments, and cuts the connection at the next byte", async () => {
  // The quotes count too: 41,943,038 letters and 2 quotes make exactly 41,943,040 bytes. The space
  // added below is still valid JSON, so only the size can fail it.
  const full = JSON.stringify("x".repeat(40 * 1024 * 1024 - 2))
  expect((await askBridge(port, "POST", "/", full)).status).toBe(200)
  await expect(askBridge(port, "POST", "/", `${full} `)).rejects.toThrow()
})

it("frees its port when stopped, and starts again", async () => {
  // A bridge that is already running ignores this call.
  bridge.start()
  bridge.stop()
  await expect(askBridge(port, "POST", "/")).rejects.toThrow("ECONNREFUSED")
  // Cleared so that `listening` can't be satisfied by the line of the first start.
  lines.length = 0
  await listening()
  expect((await askBridge(port, "POST", "/")).status).toBe(200)
  expect(lines).toHaveLength(1)
})
