/*
 * Runs a loopback HTTP server that turns a posted page address into a rendered reference. A
 * request passes the checks on its sender, route and the number of current renders, in that order,
 * before its body is read. Reading and rendering then race an abort signal, which fires at the
 * deadline or when the response closes. What fails after admission is answered as JSON with status
 * 422.
 */
import { timingSafeEqual } from "node:crypto"
import { once } from "node:events"
import { createServer, type IncomingMessage, type ServerResponse } from "node:http"
import type { AddressInfo } from "node:net"
import { errorMessage } from "../errorMessage.ts"
import type { ReferenceResult } from "./renderReference.ts"

export type RenderReference = (url: string, signal: AbortSignal) => Promise<ReferenceResult>

const RENDERS_AT_ONCE = 2
const BODY_LENGTH = 8_192
const URL_LENGTH = 4_096
/**
 * Counted from admission, so it covers reading the body as well as rendering.
 */
const RENDER_MS = 25_000
const REQUEST_MS = 30_000

/** Answers the local backend, which alone knows the secret. Resolves with the port. */
export async function serveReferences(secret: string, render: RenderReference): Promise<number> {
  let renders = 0

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (!isBackend(request, secret)) return refuse(response, 403)
    if (request.method !== "POST" || request.url !== "/reference") return refuse(response, 404)
    // Nothing is awaited between this test and the increment, so two requests can't both take the
    // last place. A third one is turned away at once, not queued.
    if (renders === RENDERS_AT_ONCE) return refuse(response, 429)
    renders += 1
    const ending = new AbortController()
    // Only ever rejects. It ends the race even while the body is being read, since readAddress
    // doesn't take the signal.
    const ended = new Promise<never>((_resolve, reject) => {
      ending.signal.addEventListener("abort", () => reject(ending.signal.reason))
    })
    const deadline = setTimeout(() => ending.abort(new Error("Délai du navigateur dépassé.")), RENDER_MS)
    // Fires after a normal answer too. The late rejection of `ended` is harmless then, because the
    // race already listens to it.
    response.on("close", () => ending.abort())
    try {
      const rendered = readAddress(request).then((url) => render(url, ending.signal))
      sendJson(response, 200, await Promise.race([rendered, ended]))
    } catch (error) {
      sendJson(response, 422, { error: errorMessage(error) })
    } finally {
      clearTimeout(deadline)
      renders -= 1
    }
  }

  const server = createServer({ requestTimeout: REQUEST_MS }, (request, response) => {
    void answer(request, response)
  })
  // It lives as long as the desktop process, and doesn't keep it.
  server.listen(0, "127.0.0.1").unref()
  // `once` also rejects on an "error" event, so a failed listen reaches the caller.
  await once(server, "listening")
  return (server.address() as AddressInfo).port
}

/** A browser always says which page it calls for; the backend never does. */
function isBackend({ headers }: IncomingMessage, secret: string): boolean {
  const given = Buffer.from(headers.authorization ?? "")
  const expected = Buffer.from(`Bearer ${secret}`)
  // timingSafeEqual throws on buffers of different lengths, hence the comparison of lengths before
  // it.
  return headers.origin === undefined && given.length === expected.length && timingSafeEqual(given, expected)
}

async function readAddress(request: IncomingMessage): Promise<string> {
  // The chunk that crosses the limit is still added, which is how the check after the loop notices
  // the excess; later ones are read and dropped.
  let body = ""
  // Read to its end in any case: a caller still speaking would not hear the answer.
  for await (const text of request.setEncoding("utf8")) if (body.length <= BODY_LENGTH) body += text
  if (body.length > BODY_LENGTH) throw new Error("Requête trop grande.")
  // The body `null` is valid JSON: `?.` turns it into a missing address instead of a TypeError.
  const url = (JSON.parse(body) as { url?: unknown } | null)?.url
  if (typeof url !== "string" || url.length > URL_LENGTH) throw new Error("URL invalide.")
  return url
}

function refuse(response: ServerResponse, status: number): void {
  response.writeHead(status).end()
}

function sendJson(response: ServerResponse, status: number, value: object): void {
  // The caller may have left during the render.
  if (response.destroyed) return
  response.writeHead(status, { "content-type": "application/json" }).end(JSON.stringify(value))
}
