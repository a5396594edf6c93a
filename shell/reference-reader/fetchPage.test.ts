/*
 * Runs the real fetch against a throwaway HTTP server on the loopback address, with a resolver put
 * in its place that sends an unusable name there. Each test gives the server's behaviour as a
 * listener, then checks the status, headers, text, byte counts or error that come back. The server
 * must be listening before its port can be read, and it closes when the test ends.
 */
import { createServer, type RequestListener } from "node:http"
import { once } from "node:events"
import type { AddressInfo } from "node:net"
import { gzipSync } from "node:zlib"
import { expect, it, onTestFinished } from "vitest"
import { fetchPage } from "./fetchPage.ts"

/** Fetches from a server on this machine, under a name that leads nowhere. */
async function fetchFrom(listener: RequestListener, request: { method?: string; userAgent?: string } = {}) {
  const server = createServer(listener).listen(0, "127.0.0.1")
  onTestFinished(() => void server.close())
  await once(server, "listening")
  const { port } = server.address() as AddressInfo
  // Names under `.invalid` never resolve, so an answer proves that the connection used the
  // resolver's address and looked nothing up.
  const url = `http://nulle-part.invalid:${port}/fiche`
  const counts: number[] = []
  const answer = await fetchPage(
    { url, method: "GET", isPage: true, ...request },
    new AbortController().signal,
    (count) => counts.push(count),
    async (raw) => ({ url: new URL(raw), address: "127.0.0.1" }),
  )
  return { ...answer, text: Buffer.from(answer.body).toString(), counts }
}

it("connects to the judged address, and says nothing of the user", async () => {
  const { text } = await fetchFrom(({ headers }, response) => response.end(JSON.stringify(headers)), {
    userAgent: "Navigateur",
  })
  // The comparison is exact: one more header sent by default would fail here.
  expect(JSON.parse(text)).toEqual({
    host: expect.stringMatching(/^nulle-part\.invalid:/),
    connection: "close",
    accept: "text/html,application/xhtml+xml,application/javascript,application/json,text/css,*/*;q=0.5",
    "accept-language": "fr-FR,fr;q=0.9",
    "accept-encoding": "identity",
    "user-agent": "Navigateur",
  })
})

it("hands over a redirect without following it, and no cookie", async () => {
  const { status, headers } = await fetchFrom((_request, response) =>
    response
      .writeHead(
        302,
        [
          ["location", "http://127.0.0.1/"],
          ["set-cookie", "a=1"],
          ["x-lu", "a"],
          ["x-lu", "b"],
        ].flat(),
      )
      .end(),
  )
  expect(status).toBe(302)
  // Node joins the repeated `x-lu` with a comma. `date` comes from the server itself, while its
  // connection and transfer headers are dropped along with the cookie.
  expect(headers).toEqual({ location: "http://127.0.0.1/", "x-lu": "a, b", date: expect.any(String) })
})

it("unpacks what a server compresses unasked, and counts what travelled", async () => {
  const packed = gzipSync("Relevés ".repeat(1000))
  const { text, counts, headers } = await fetchFrom((_request, response) =>
    response.setHeader("content-encoding", "gzip").end(packed),
  )
  // "Relevés " has 8 characters, times 1000. The sizes counted below are those of the compressed
  // pieces.
  expect(text).toHaveLength(8000)
  expect(counts.reduce((sum, count) => sum + count)).toBe(packed.length)
  expect(headers).not.toHaveProperty("content-encoding")
})

// The first body is one byte over 5 MiB and fails while it is received. The second travels as a
// few kilobytes, so only the limit on unpacking can stop it.
it.each([
  ["as it travels", Buffer.alloc(5 * 1024 * 1024 + 1), "identity", "Ressource supérieure à 5 Mo."],
  ["once unpacked", gzipSync(Buffer.alloc(6 * 1024 * 1024)), "gzip", /larger than/],
])("refuses what is too long %s", async (_case, body, encoding, message) => {
  const fetched = fetchFrom((_request, response) =>
    response.setHeader("content-encoding", encoding).end(body),
  )
  await expect(fetched).rejects.toThrow(message)
})

it("gives up a server that changes protocols", async () => {
  const fetched = fetchFrom(({ socket }) =>
    socket.end("HTTP/1.1 101 Switching Protocols\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n"),
  )
  await expect(fetched).rejects.toThrow("sans réponse")
})

it("only reads", async () => {
  let isReached = false
  // The method is refused before any address is resolved, so the listener never runs.
  const { status, text } = await fetchFrom(() => (isReached = true), { method: "POST" })
  expect([status, text, isReached]).toEqual([405, "Lecture seule", false])
})
