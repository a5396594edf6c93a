import { EventEmitter } from "eventemitter3"
import { randomBase36 } from "../state/randomText.ts"

/** What carries messages out of the page, and brings in those that come to it. */
export interface BridgeTransport {
  emit(name: string, data: unknown): void
  /** Given once, at installation: what the transport receives is emitted there. */
  on(page: BridgeEmitter): void
}

export interface BridgeEmitter {
  emit(name: string, data?: unknown): void
}

const received = new EventEmitter<Record<string, (data: unknown) => void>>()

const page: BridgeEmitter = { emit: (name, data) => void received.emit(name, data) }

/** Hands the page's own messages back to it: a request meets the provider that the same page registered. */
export const loopbackTransport: BridgeTransport = { emit: page.emit, on: () => {} }

let transport = loopbackTransport

/** From now on the page's messages leave by this transport; the earlier ones still deliver what they receive. */
export function setBridgeTransport(next: BridgeTransport): void {
  transport = next
  next.on(page)
}

export function emitOnBridge(name: string, data?: unknown): void {
  transport.emit(name, data)
}

/** Answers the function that stops listening. */
export function onBridge<Data>(name: string, listener: (data: Data) => void): () => void {
  const receive = listener as (data: unknown) => void
  received.on(name, receive)
  return () => void received.off(name, receive)
}

export interface BridgeRequest {
  id: string
  data: unknown
}

export function requestName(channel: string): string {
  return `subscribe-${channel}`
}

export function callbackName(channel: string, requestId: string): string {
  return `subscribe.callback-${channel}${requestId}`
}

// Requests of the serving host and of other windows come with identifiers of their own.
const pageName = randomBase36(8)
let requestsSent = 0

/** Sends a request; `answered` is called once, unless the returned function is called first. */
export function requestOnBridge(
  channel: string,
  data: unknown,
  answered: (answer: unknown) => void,
): () => void {
  const id = `${pageName}-${++requestsSent}`
  const forget = onBridge(callbackName(channel, id), (answer) => {
    forget()
    answered(answer)
  })
  emitOnBridge(requestName(channel), { id, data } satisfies BridgeRequest)
  return forget
}
