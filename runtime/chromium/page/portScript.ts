import type { BridgePort } from "../../desktopRuntime.ts"

export interface PortSettings {
  /** Names that only this page's start-up script and the desktop process know. */
  binding: string
  deliveryEvent: string
  pageArguments: string[]
  platform: NodeJS.Platform
  /** Device pixels for one unzoomed page pixel. */
  screenScale: number
}

/** What the page's port says to the desktop process. */
export type PageMessage =
  | { kind: "request"; call: number; channel: string; values: unknown[] }
  | { kind: "filePath"; call: number }
  | { kind: "zoom"; factor: number }
  | { kind: "newWindow"; address: string }

/** What it hears. */
export type PageDelivery =
  | { kind: "answer"; call: number; result?: unknown }
  | { kind: "failure"; call: number; message: string }
  | { kind: "event"; event: string; payload: unknown }
  | { kind: "screenScale"; value: number }

/** Long texts cross in pieces: the browser slows down on long messages. */
export const PIECE_LENGTH = 128 * 1024

/**
 * What the page says comes in pieces that begin with one of these. Long texts of a message go before it, each by itself:
 * two hundred page images are then never held in one text as well.
 */
export const PIECE_MARKS = { more: "+", longText: "=", message: "." }

/** Under this key stands the number of a long text. */
export const TEXT_KEY = "orvel:texte"

/** Under this key stand bytes in Base64, or the address where they wait. */
export const BYTES_KEY = "orvel:octets"

/** The source text that each page runs before its own scripts. */
export function portSource(settings: PortSettings, bridgeScript: string): string {
  const constants = JSON.stringify({
    settings,
    pieceLength: PIECE_LENGTH,
    marks: PIECE_MARKS,
    textKey: TEXT_KEY,
    bytesKey: BYTES_KEY,
  })
  return `"use strict";(${installPort})(${constants}, function (port) {\n${bridgeScript}\n})`
}

/**
 * Runs inside the page from its source text. The binding disappears from the page before any script of it runs, and
 * frames get nothing of it.
 */
function installPort(
  constants: {
    settings: PortSettings
    pieceLength: number
    marks: typeof PIECE_MARKS
    textKey: string
    bytesKey: string
  },
  runBridge: (port: BridgePort) => void,
): void {
  const { settings, pieceLength, marks, textKey, bytesKey } = constants
  const page = globalThis as unknown as Record<string, (text: string) => void>
  const post = page[settings.binding]!
  delete page[settings.binding]
  if (window !== window.top) return

  // The page may put its own in place.
  const ownFetch = window.fetch.bind(window)
  const calls = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>()
  const listeners = new Map<string, Set<(payload: unknown) => void>>()
  const files = new Map<number, File>()
  // Numbers of this document alone: an answer to the page before a reload must find nobody here.
  let lastCall = Math.floor(performance.timeOrigin) * 1000
  let received = ""
  let screenScale = settings.screenScale
  /** The factor just asked for, until the page shows it. */
  let comingZoom: { factor: number; pixelRatio: number } | null = null

  function send(message: PageMessage): void {
    let longTexts = 0
    const text = JSON.stringify(message, (_key, value: unknown) => {
      if (typeof value !== "string" || value.length <= pieceLength) return value
      sendText(value, marks.longText)
      return { [textKey]: longTexts++ }
    })
    sendText(text, marks.message)
  }

  function sendText(text: string, lastMark: string): void {
    for (let start = 0; start < text.length; start += pieceLength) {
      const isLast = start + pieceLength >= text.length
      post((isLast ? lastMark : marks.more) + text.slice(start, start + pieceLength))
    }
  }

  function call(describe: (call: number) => PageMessage): Promise<unknown> {
    return new Promise((resolve, reject) => {
      lastCall += 1
      calls.set(lastCall, { resolve, reject })
      send(describe(lastCall))
    })
  }

  function receive(text: string): void {
    const arriving: Promise<void>[] = []
    function readBytes(this: Record<string, unknown>, key: string, value: unknown): unknown {
      const source = (value as Record<string, unknown> | null)?.[bytesKey]
      if (typeof source !== "string") return value
      if (!source.startsWith("http:")) return decodeBase64(source)
      const fetched = ownFetch(source).then((response) => response.arrayBuffer())
      arriving.push(fetched.then((bytes) => void (this[key] = new Uint8Array(bytes))))
      return null
    }
    const delivery: PageDelivery = JSON.parse(text, text.includes(bytesKey) ? readBytes : undefined)
    if (delivery.kind === "screenScale") {
      screenScale = delivery.value
      comingZoom = null
    } else if (delivery.kind === "event") {
      for (const listener of listeners.get(delivery.event) ?? []) listener(delivery.payload)
    } else {
      const waiting = calls.get(delivery.call)
      calls.delete(delivery.call)
      files.delete(delivery.call)
      if (delivery.kind === "failure") waiting?.reject(new Error(delivery.message))
      else Promise.all(arriving).then(() => waiting?.resolve(delivery.result), waiting?.reject)
    }
  }

  function decodeBase64(text: string): Uint8Array {
    const { fromBase64 } = Uint8Array as unknown as { fromBase64?(text: string): Uint8Array }
    if (fromBase64) return fromBase64.call(Uint8Array, text)
    return Uint8Array.from(atob(text), (character) => character.charCodeAt(0))
  }

  window.addEventListener(settings.deliveryEvent, (event) => {
    const { detail } = event as CustomEvent<{ piece?: string; isLast?: boolean; call?: number; file?: File }>
    if (detail.call !== undefined) {
      detail.file = files.get(detail.call)
      return
    }
    received += detail.piece
    if (!detail.isLast) return
    const text = received
    received = ""
    receive(text)
  })

  // Refused here, a new window doesn't flash up before the desktop process closes it.
  window.open = (address) => {
    if (address) send({ kind: "newWindow", address: new URL(address, document.baseURI).href })
    return null
  }

  runBridge({
    pageArguments: settings.pageArguments,
    platform: settings.platform,
    request: (channel, ...values) => call((id) => ({ kind: "request", call: id, channel, values })),
    on(event, listener) {
      // A function of its own, so that the same listener given twice counts twice.
      const own = (payload: unknown) => listener(payload)
      listeners.set(event, (listeners.get(event) ?? new Set()).add(own))
      return () => void listeners.get(event)?.delete(own)
    },
    pathForFile(file) {
      return call((id) => {
        files.set(id, file)
        return { kind: "filePath", call: id }
      }) as Promise<string | null>
    },
    readZoomFactor() {
      if (comingZoom?.pixelRatio === devicePixelRatio) return comingZoom.factor
      comingZoom = null
      return Math.round((devicePixelRatio / screenScale) * 100) / 100
    },
    setZoomFactor(factor) {
      comingZoom = { factor, pixelRatio: devicePixelRatio }
      send({ kind: "zoom", factor })
    },
    expose(name, value) {
      Object.defineProperty(window, name, { value, enumerable: true })
    },
  })
}
