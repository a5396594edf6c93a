/*
 * Turns one pair of pipes into many sessions that send commands and receive events. A command gets
 * a number and waits in `pendingCalls` until the message with the same number settles it; a
 * message without a number is an event, passed to the listeners of its session. The sessions share
 * the counter, the pending calls and the listeners, and differ only in their id. Calls still
 * waiting are rejected when their target detaches or the incoming pipe closes.
 */
import type { Readable, Writable } from "node:stream"
import type { ProtocolMapping } from "devtools-protocol/types/protocol-mapping.js"

type Commands = ProtocolMapping.Commands
type Events = ProtocolMapping.Events

/** One target of the browser (a page, a worker, or the browser itself) that takes commands and tells its events. */
export interface ProtocolSession {
  send<Method extends keyof Commands>(
    method: Method,
    ...parameters: Commands[Method]["paramsType"]
  ): Promise<Commands[Method]["returnType"]>
  /** Sends without waiting, for what no longer matters once the target is gone. */
  tell<Method extends keyof Commands>(method: Method, ...parameters: Commands[Method]["paramsType"]): void
  /** Answers what stops the listening. */
  on<Event extends keyof Events>(event: Event, listener: (payload: Events[Event][0]) => void): () => void
}

export interface ProtocolConnection extends ProtocolSession {
  session(sessionId: string): ProtocolSession
}

interface PendingCall {
  method: string
  sessionId: string
  resolve(result: unknown): void
  reject(error: Error): void
}

interface ProtocolMessage {
  id?: number
  sessionId?: string
  method?: string
  params?: unknown
  result?: unknown
  error?: { message: string }
}

const BROWSER_SESSION = ""

/** Speaks the browser's debugging protocol over its pipe: JSON messages, each ended by a zero byte. */
export function connectProtocol(toBrowser: Writable, fromBrowser: Readable): ProtocolConnection {
  const pendingCalls = new Map<number, PendingCall>()
  // Session id, then event name, then listeners. Two session objects made for the same id share
  // what is registered here.
  const listeners = new Map<string, Map<string, Set<(payload: never) => void>>>()
  let lastCall = 0
  let isOpen = true

  function abandonCalls(reason: string, concerned: (call: PendingCall) => boolean = () => true): void {
    // A Map allows the current entry to be deleted during iteration, and no other call is skipped.
    for (const [id, call] of pendingCalls) {
      if (!concerned(call)) continue
      pendingCalls.delete(id)
      call.reject(new Error(`${call.method} : ${reason}`))
    }
  }

  function createSession(sessionId: string): ProtocolSession {
    const session: ProtocolSession = {
      send(method, ...[params]) {
        return new Promise((resolve, reject) => {
          if (!isOpen) return reject(new Error(`${method} : le navigateur est fermé.`))
          lastCall += 1
          // Registered under its number before the write, so that the answer finds it.
          pendingCalls.set(lastCall, { method, sessionId, resolve: resolve as never, reject })
          const message = { id: lastCall, method, params, sessionId: sessionId || undefined }
          toBrowser.write(`${JSON.stringify(message)}\0`)
        })
      },
      tell(method, ...parameters) {
        // The caller gets no promise, so a rejection must be swallowed here or it would go
        // unhandled.
        session.send(method, ...parameters).catch(() => {})
      },
      on(event, listener) {
        const ofSession = listeners.get(sessionId) ?? new Map<string, Set<(payload: never) => void>>()
        const ofEvent = ofSession.get(event) ?? new Set()
        listeners.set(sessionId, ofSession)
        ofSession.set(event, ofEvent.add(listener))
        return () => void ofEvent.delete(listener)
      },
    }
    return session
  }

  function receive(message: ProtocolMessage): void {
    if (message.id !== undefined) {
      const call = pendingCalls.get(message.id)
      pendingCalls.delete(message.id)
      if (message.error) call?.reject(new Error(`${call.method} : ${message.error.message}`))
      else call?.resolve(message.result)
      return
    }
    const { method = "", sessionId = BROWSER_SESSION, params } = message
    for (const listener of listeners.get(sessionId)?.get(method) ?? []) listener(params as never)
    // Comes after the listeners, so they still hear the detachment. The session that is gone is
    // named in `params`, apart from the message's own session id.
    if (method === "Target.detachedFromTarget") {
      const { sessionId: gone } = params as { sessionId: string }
      listeners.delete(gone)
      abandonCalls("la page est fermée.", (call) => call.sessionId === gone)
    }
  }

  readMessages(fromBrowser, (text) => receive(JSON.parse(text) as ProtocolMessage))
  // A browser that dies breaks the pipe under a write; the closing below says all there is to say.
  toBrowser.on("error", () => {})
  fromBrowser.on("error", () => {})
  fromBrowser.on("close", () => {
    // Set before the rejections, so that a call made in reaction to one is refused at once instead
    // of waiting for an answer.
    isOpen = false
    abandonCalls("le navigateur s’est arrêté.")
  })

  return { ...createSession(BROWSER_SESSION), session: createSession }
}

/**
 * Cuts the stream at zero bytes, since a chunk may hold several messages or part of one. With the
 * chunks `ab\0cd` and `e\0`, `take` gets `ab`, then `cde`. Bytes are decoded only once a message
 * is whole, so a character split between two chunks survives.
 */
function readMessages(stream: Readable, take: (text: string) => void): void {
  let unfinished: Buffer[] = []
  stream.on("data", (chunk: Buffer) => {
    let start = 0
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      take(Buffer.concat([...unfinished, chunk.subarray(start, end)]).toString("utf8"))
      unfinished = []
      start = end + 1
    }
    if (start < chunk.length) unfinished.push(chunk.subarray(start))
  })
}
