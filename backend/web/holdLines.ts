/*
 * Keeps a WebSocket open for each page and regularly tells it whether its session still stands.
 */
import type { IncomingMessage, Server } from "node:http"
import { WebSocketServer } from "ws"

const PING_EVERY_MS = 30_000
const POLICY_VIOLATION = 1008

/** Holds the line that each page keeps to its host, and tells a page whose session has ended. */
export function holdLines(server: Server, isSignedIn: (headers: Headers) => Promise<boolean>): void {
  const lines = new WebSocketServer({ noServer: true, maxPayload: 64 * 1024 })
  server.on("upgrade", async (request, socket, head) => {
    // Browsers name the page's origin in the handshake, so a page served from another host or port
    // is cut off here.
    if (request.headers.origin !== `http://${request.headers.host}`) return socket.destroy()
    // A check that fails counts as signed in: an outage must not send people back to the sign-in
    // page.
    const mayStay = () => isSignedIn(headersOf(request)).catch(() => true)
    const isWelcome = await mayStay()
    lines.handleUpgrade(request, socket, head, (line) => {
      // The line is opened before it is refused, because a browser shows a page the close code of
      // an open line but not the reason for a failed handshake.
      if (!isWelcome) return line.close(POLICY_VIOLATION)
      const say = (name: string) => line.send(JSON.stringify({ name }))
      const pinging = setInterval(async () => say((await mayStay()) ? "ping" : "auth-expired"), PING_EVERY_MS)
      line.on("close", () => clearInterval(pinging))
      line.on("error", () => line.terminate())
    })
  })
}

function headersOf({ headers }: IncomingMessage): Headers {
  return new Headers({ cookie: headers.cookie ?? "" })
}
