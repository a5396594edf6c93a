/*
 * Serves HTTP on the loopback address and answers in JSON. A request passes the host and origin
 * check, then the caller check, then goes to `options.answer`, whose record or failure becomes the
 * reply. The only state is `server`, which tells `start` and `stop` whether there is one.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http"
import { BridgeRefusal } from "./bridgeAnswer.ts"

/** One loopback server for the local backend. It speaks to nobody else. */
export interface BridgeServer {
  start(): void
  stop(): void
}

export interface BridgeServerOptions {
  readonly name: string
  readonly port: number
  readonly isMailCallerAllowed: (request: IncomingMessage) => boolean
  /** The record to answer, or a failure, as a `BridgeRefusal` when it has an answer of its own. */
  readonly answer: (request: IncomingMessage) => Promise<object>
  readonly log: (line: string) => void
}

const ALLOWED_ORIGIN = "http://localhost:3847"

export function createBridgeServer(options: BridgeServerOptions): BridgeServer {
  const { name, port, log } = options
  const allowedHosts = [`127.0.0.1:${port}`, `localhost:${port}`]
  let server: Server | null = null

  // The comparison is exact: with port 4000, `localhost:4000` passes, but `LOCALHOST:4000` or a
  // missing origin doesn't.
  function isBridgeRequestAllowed(request: IncomingMessage): boolean {
    const { host, origin } = request.headers
    return host !== undefined && allowedHosts.includes(host) && origin === ALLOWED_ORIGIN
  }

  async function handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    // Comes before OPTIONS, so a refused preflight gets no CORS header, and no body is read.
    if (!isBridgeRequestAllowed(request) || !options.isMailCallerAllowed(request)) {
      response.writeHead(403, { "Content-Type": "application/json" }).end('{"error":"Forbidden"}')
      return
    }
    if (request.method === "OPTIONS") {
      response
        .writeHead(204, {
          "Access-Control-Allow-Origin": ALLOWED_ORIGIN,
          "Access-Control-Allow-Methods": "POST, GET, OPTIONS",
          "Access-Control-Allow-Headers": "Content-Type",
        })
        .end()
      return
    }
    try {
      // Awaited inside the `try`, since `start` discards the promise of `handle` and nothing there
      // would catch a rejection.
      sendJson(response, 200, await options.answer(request))
    } catch (error) {
      if (error instanceof BridgeRefusal) sendJson(response, error.status, error.body)
      else sendJson(response, 500, { error: (error instanceof Error && error.message) || "Erreur interne" })
    }
  }

  return {
    start() {
      if (server) return
      server = createServer((request, response) => void handle(request, response))
      // Without this listener, a port already in use would throw and end the process.
      server.on("error", (error) => log(`[${name}] Server error: ${error.message}`))
      server.listen(port, "127.0.0.1", () => log(`[${name}] Listening on http://127.0.0.1:${port}`))
    },
    stop() {
      // Requests under way may still finish; no new connection is accepted.
      server?.close()
      server = null
    },
  }
}

function sendJson(response: ServerResponse, status: number, body: object): void {
  response
    .writeHead(status, { "Content-Type": "application/json", "Access-Control-Allow-Origin": ALLOWED_ORIGIN })
    .end(JSON.stringify(body))
}
