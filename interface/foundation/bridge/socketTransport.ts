/*
 * Carries the bridge's messages over one WebSocket to the host of the page. Subscribing or
 * emitting opens the line, and what cannot be sent is queued until the next opening. A lost line
 * is retried after growing waits, while a refused session cancels the retries and leads to the
 * sign-in page until `__websocketReconnect` is called. The handlers share `socket`, `backoff`,
 * `waiting` and `mayReconnect`, so opening, closing and sending must be changed together.
 */
import { setBridgeTransport, type BridgeEmitter, type BridgeTransport } from "./bridge.ts"

const FIRST_BACKOFF_MS = 500
const LONGEST_BACKOFF_MS = 8_000
/** The serving host refuses the session. */
const POLICY_VIOLATION = 1008

declare global {
  interface Window {
    __bridgeEmitter?: BridgeEmitter
    /** How a component that answers the bridge's messages itself gives its answer. */
    __emitBridgeCallback?: (name: string, data?: unknown) => void
    /** Called once signed in again. */
    __websocketReconnect?: () => void
  }
}

interface Message {
  name: string
  data?: unknown
}

/** The web mode's line to the host that serves the page; what is emitted while it is down leaves when it opens. */
export function createSocketTransport(
  page: Window,
  openSocket: (address: string) => WebSocket,
): BridgeTransport {
  let socket: WebSocket | undefined
  let subscriber: BridgeEmitter | undefined
  let reconnection: ReturnType<typeof setTimeout> | undefined
  let backoff = FIRST_BACKOFF_MS
  let mayReconnect = true
  // Messages already turned to text, in the order they were emitted.
  let waiting: string[] = []

  function connect(): void {
    // A page read from the disk is served by nobody.
    if (!page.location.host) return
    // CONNECTING is 0 and OPEN is 1, so a line that is open or on its way is kept; a closing or
    // closed one is replaced.
    if (socket && socket.readyState <= WebSocket.OPEN) return
    let opened: WebSocket
    try {
      opened = openSocket(`${page.location.protocol === "https:" ? "wss:" : "ws:"}//${page.location.host}`)
    } catch {
      scheduleReconnection()
      return
    }
    socket = opened
    opened.addEventListener("open", () => {
      backoff = FIRST_BACKOFF_MS
      // The queue is emptied before sending because `send` puts a failing message back into
      // `waiting`; emptying it afterwards would lose that message.
      const queued = waiting
      waiting = []
      queued.forEach(send)
    })
    opened.addEventListener("message", ({ data }) => receive(String(data)))
    // Errors end in the close handler, which alone decides between a retry and the sign-in page.
    opened.addEventListener("error", () => opened.close())
    opened.addEventListener("close", ({ code }) => {
      // A late close of an older socket must not clear the newer one.
      if (socket === opened) socket = undefined
      if (code !== POLICY_VIOLATION) return scheduleReconnection()
      if (!mayReconnect) return
      console.warn("[WebSocket] Connection rejected by server (policy violation), redirecting to login")
      stopUntilSignedIn(500)
    })
  }

  function scheduleReconnection(): void {
    // One timer at a time: a failed send and the close that follows it share a single retry.
    if (reconnection !== undefined || !mayReconnect) return
    reconnection = setTimeout(() => {
      reconnection = undefined
      // Doubled once the current wait is over, which gives 500, 1,000, 2,000, 4,000 and then 8,000
      // ms each time.
      backoff = Math.min(backoff * 2, LONGEST_BACKOFF_MS)
      connect()
    }, backoff)
  }

  function stopUntilSignedIn(redirectionMs: number): void {
    mayReconnect = false
    // The timer's callback does not check `mayReconnect`, so a pending retry has to be cancelled
    // here.
    clearTimeout(reconnection)
    reconnection = undefined
    const { pathname, hash } = page.location
    if (pathname === "/login" || hash.includes("/login")) return
    setTimeout(() => (page.location.hash = "/login"), redirectionMs)
  }

  function receive(text: string): void {
    const message = parsedMessage(text)
    // Text that is not a message, or that comes before `on` was called, is dropped.
    if (!subscriber || !message) return
    if (message.name === "ping") {
      if (socket?.readyState === WebSocket.OPEN) {
        socket.send(JSON.stringify({ name: "pong", data: { timestamp: Date.now() } }))
      }
    } else if (message.name === "auth-expired") {
      console.warn("[WebSocket] Authentication expired, stopping reconnection")
      // Must precede the close, whose handler would otherwise schedule a retry.
      stopUntilSignedIn(1_000)
      socket?.close()
    } else {
      subscriber.emit(message.name, message.data)
    }
  }

  function send(text: string): void {
    if (socket?.readyState !== WebSocket.OPEN) {
      waiting.push(text)
      return
    }
    try {
      socket.send(text)
    } catch {
      waiting.push(text)
      scheduleReconnection()
    }
  }

  page.__websocketReconnect = () => {
    mayReconnect = true
    backoff = FIRST_BACKOFF_MS
    connect()
  }

  return {
    emit(name, data) {
      // Emitting also revives a lost line; while it is still connecting, `send` queues the
      // message.
      connect()
      send(JSON.stringify({ name, data } satisfies Message))
    },
    on(emitter) {
      // Set before connecting, so that incoming messages find it. A later call to `on` replaces
      // this subscriber.
      subscriber = emitter
      page.__bridgeEmitter = emitter
      page.__emitBridgeCallback = (name, data) => emitter.emit(name, data)
      connect()
    },
  }
}

function parsedMessage(text: string): Message | undefined {
  try {
    const message = JSON.parse(text) as Message | null
    // The text `null` is valid JSON, hence the optional access; a value without a string name is
    // not a message.
    return typeof message?.name === "string" ? message : undefined
  } catch {
    return undefined
  }
}

export function installBridgeTransport(): void {
  setBridgeTransport(createSocketTransport(window, (address) => new WebSocket(address)))
}
