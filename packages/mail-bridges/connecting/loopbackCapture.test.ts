/*
 * Runs the redirect capture on real sockets, with a clock that the test moves by hand. Each test
 * starts a capture through one helper, which returns once the port listens, then sends requests to
 * it or competes for its port. Two tests also hold an idle connection, to see that the end of a
 * capture cuts it and frees the port.
 */
import { once } from "node:events"
import { connect } from "node:net"
import { expect, it } from "vitest"
import { freePort } from "../testing/localBackend.ts"
import { handClock } from "../testing/testEnvironment.ts"
import { captureRedirect } from "./loopbackCapture.ts"

async function capture() {
  const port = await freePort()
  const clock = handClock()
  const { promise: listening, resolve: onListening } = Promise.withResolvers<void>()
  const result = captureRedirect({ port, path: "/oauth2callback", state: "attendu", clock, onListening })
  await listening
  // The pending result travels inside an object: returned bare, the async function would wait for
  // the redirect before it gave back the port.
  return { result, clock, port, address: `http://127.0.0.1:${port}` }
}

/** Browsers open connections ahead of their requests. */
async function idleConnection(port: number): Promise<{ closed: Promise<unknown> }> {
  const socket = connect(port, "127.0.0.1")
  await once(socket, "connect")
  // Without a reader, the socket must be resumed to notice its end and emit "close".
  return { closed: once(socket.resume(), "close") }
}

// The description wins over the error code: "x" with "Refus%C3%A9" gives "Refusé".
it.each([
  ["?code=c1&state=attendu", { code: "c1", state: "attendu" }],
  ["?error=access_denied&state=attendu", { error: "access_denied" }],
  ["?error=x&error_description=Refus%C3%A9&state=attendu", { error: "Refusé" }],
  ["?state=attendu", { error: "Aucun code reçu" }],
])("ends with the redirect %s, and closes the port", async (query, expected) => {
  const { result, address, port } = await capture()
  const idle = await idleConnection(port)
  const page = await fetch(`${address}/oauth2callback${query}`)
  expect(page.status).toBe(200)
  expect(await page.text()).toContain("C’est bon — vous pouvez fermer cet onglet et revenir à Orvel.")
  expect(await result).toEqual(expected)
  await idle.closed
  await expect(fetch(address)).rejects.toThrow()
})

it("answers nobody but the redirect that it waits for", async () => {
  const { result, address } = await capture()
  // "//" does not parse as an address; the last three have the right path, but a missing or
  // different state.
  for (const stranger of [
    "/favicon.ico",
    "//",
    "/autre?code=piege&state=attendu",
    "/oauth2callback?code=piege",
    "/oauth2callback?code=piege&state=autre",
    "/oauth2callback?error=access_denied",
  ]) {
    const answer = await fetch(address + stranger)
    expect([answer.status, await answer.text()]).toEqual([404, ""])
  }
  await fetch(`${address}/oauth2callback?code=vrai&state=attendu`)
  expect(await result).toEqual({ code: "vrai", state: "attendu" })
})

it("gives up after five minutes, and closes the port", async () => {
  const { result, clock, address, port } = await capture()
  const idle = await idleConnection(port)
  // 300,000 ms is exactly the capture's delay, 5 × 60 × 1,000.
  clock.advance(300_000)
  expect(await result).toEqual({ error: "Délai dépassé — connexion abandonnée." })
  await idle.closed
  await expect(fetch(address)).rejects.toThrow()
})

it("says when the port is taken, and opens no browser", async () => {
  const { port, clock } = await capture()
  const second = captureRedirect({
    port,
    path: "/",
    state: "",
    clock,
    // A port that cannot be taken must end in the error without this call, which is what opens the
    // browser.
    onListening: () => expect.unreachable(),
  })
  expect(await second).toEqual({
    error: `Une connexion est déjà en cours sur le port ${port}. Terminez-la ou relancez Orvel.`,
  })
})
