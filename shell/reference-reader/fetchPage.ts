import { request as requestHttp, type IncomingMessage } from "node:http"
import { request as requestHttps } from "node:https"
import { isIP } from "node:net"
import type { PageAnswer, PageRequest } from "#runtime/reading/hiddenPage.ts"
import { decodeBody } from "./decodeBody.ts"
import { resolvePublic, type PublicTarget } from "./resolvePublic.ts"

export const RESOURCE_BYTES = 5 * 1024 * 1024
const INACTIVITY_MS = 15_000

/** True of this connection or of the body as it travelled, and cookies, which nobody here keeps. */
const LEFT_OUT = ["set-cookie", "connection", "transfer-encoding", "content-length", "content-encoding"]

/** Fetches one thing for a page, as nobody in particular. Redirects are the page's to follow. */
export async function fetchPage(
  request: PageRequest,
  signal: AbortSignal,
  /** Told the size of each piece; what it throws ends the fetch. */
  onBytes: (count: number) => void,
  resolveTarget = resolvePublic,
): Promise<PageAnswer> {
  if (request.method !== "GET") return textAnswer(405, "Lecture seule")
  const target = await resolveTarget(request.url)
  signal.throwIfAborted()
  const response = await connect(target, request.userAgent, signal)
  const received = await receive(response, onBytes)
  const headers = Object.entries(response.headers).filter(([name]) => !LEFT_OUT.includes(name))
  return {
    status: response.statusCode ?? 502,
    headers: Object.fromEntries(headers.map(([name, value]) => [name, String(value)])),
    body: await decodeBody(received, response.headers["content-encoding"], RESOURCE_BYTES),
  }
}

export function textAnswer(status: number, text: string): PageAnswer {
  return { status, headers: { "content-type": "text/plain; charset=utf-8" }, body: Buffer.from(text) }
}

/** A connection for this request alone, to the address that was judged. */
function connect(
  { url, address }: PublicTarget,
  userAgent = "Orvel reference reader",
  signal: AbortSignal,
): Promise<IncomingMessage> {
  return new Promise((resolve, reject) => {
    const open = url.protocol === "https:" ? requestHttps : requestHttp
    const request = open(url, {
      agent: false,
      signal,
      timeout: INACTIVITY_MS,
      family: isIP(address),
      lookup: (_name, _options, found) => found(null, address, isIP(address)),
      headers: {
        Accept: "text/html,application/xhtml+xml,application/javascript,application/json,text/css,*/*;q=0.5",
        "Accept-Language": "fr-FR,fr;q=0.9",
        "Accept-Encoding": "identity",
        "User-Agent": userAgent,
      },
    })
    request.on("timeout", () => request.destroy(new Error("Délai réseau dépassé.")))
    request.on("error", reject)
    // A server that changes protocols unasked gets neither a response nor an error out of the request.
    request.on("close", () => reject(new Error("Connexion fermée sans réponse.")))
    request.on("response", resolve)
    request.end()
  })
}

/** Leaving the loop by an error ends the connection. */
async function receive(response: IncomingMessage, onBytes: (count: number) => void): Promise<Buffer> {
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of response as AsyncIterable<Buffer>) {
    onBytes(chunk.length)
    size += chunk.length
    if (size > RESOURCE_BYTES) throw new Error("Ressource supérieure à 5 Mo.")
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}
