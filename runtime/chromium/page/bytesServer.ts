import { randomBytes } from "node:crypto"
import { once } from "node:events"
import type { Server } from "node:http"
import type { AddressInfo } from "node:net"

/** Fewer go through the browser's pipe with the rest of the answer, which spares the page a request. */
const FEWEST_BYTES = 256 * 1024
const WAITING_MS = 60_000

/**
 * Where a page fetches the bytes of a large document: the browser's pipe is five times slower. Each address is a secret
 * of the page's bridge and answers once.
 */
export interface BytesServer {
  /** To wait for before offering the bytes of this answer. */
  prepare(answer: unknown): Promise<void>
  /** The address of the bytes, or null for those that go with the answer. */
  offer(bytes: Uint8Array): string | null
}

export function createBytesServer(): BytesServer {
  const offered = new Map<string, Uint8Array>()
  let server: Server | null = null
  let started: Promise<void> | null = null

  async function start(): Promise<void> {
    // The application would open later by the time that this takes to load.
    const { createServer } = await import("node:http")
    server = createServer((request, response) => {
      const bytes = offered.get(request.url ?? "")
      offered.delete(request.url ?? "")
      response.writeHead(bytes ? 200 : 404, { "access-control-allow-origin": "*" })
      response.end(bytes)
    })
    server.unref().listen(0, "127.0.0.1")
    await once(server, "listening")
  }

  return {
    async prepare(answer) {
      if (isLarge(answer)) await (started ??= start())
    },
    offer(bytes) {
      const place = server?.address() as AddressInfo | null | undefined
      if (!place || bytes.length < FEWEST_BYTES) return null
      const path = `/${randomBytes(24).toString("hex")}`
      offered.set(path, bytes)
      setTimeout(() => offered.delete(path), WAITING_MS).unref()
      return `http://127.0.0.1:${place.port}${path}`
    },
  }
}

function isLarge(answer: unknown): boolean {
  // A text has as many values as letters.
  if (typeof answer !== "object" || answer === null) return false
  const parts = answer instanceof Uint8Array ? [answer] : Object.values(answer)
  return parts.some((part) => part instanceof Uint8Array && part.length >= FEWEST_BYTES)
}
