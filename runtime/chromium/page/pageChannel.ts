import { randomBytes } from "node:crypto"
import type { ProtocolSession } from "../../browser/protocolConnection.ts"
import type { BytesServer } from "./bytesServer.ts"
import { createPageEar } from "./pageEar.ts"
import { BYTES_KEY, PIECE_LENGTH, portSource, type PageDelivery, type PageMessage } from "./portScript.ts"

interface PageChannelOptions {
  bridgeScript: string
  pageArguments: string[]
  screenScale: number
  answer(channel: string, values: unknown[]): unknown
  setZoom(factor: number): void
  openWindow(address: string): void
  bytesServer: BytesServer
}

export interface PageChannel {
  deliver(delivery: PageDelivery): void
}

/** The desktop process's end of a page's port. To open before the page's first script runs. */
export function openPageChannel(page: ProtocolSession, options: PageChannelOptions): PageChannel {
  const binding = `orvel_${randomBytes(12).toString("hex")}`
  const deliveryEvent = `orvel_${randomBytes(12).toString("hex")}`

  function writeBytes(this: Record<string, unknown>, key: string, value: unknown): unknown {
    const original = this[key]
    if (!(original instanceof Uint8Array)) return value
    const { buffer, byteOffset, byteLength } = original
    const address = options.bytesServer.offer(original)
    return { [BYTES_KEY]: address ?? Buffer.from(buffer, byteOffset, byteLength).toString("base64") }
  }

  function deliver(delivery: PageDelivery): void {
    const text = JSON.stringify(delivery, writeBytes)
    for (let start = 0; start < text.length; start += PIECE_LENGTH) {
      const piece = JSON.stringify(text.slice(start, start + PIECE_LENGTH))
      const detail = `{ piece: ${piece}, isLast: ${start + PIECE_LENGTH >= text.length} }`
      page.tell("Runtime.evaluate", {
        expression: `dispatchEvent(new CustomEvent("${deliveryEvent}", { detail: ${detail} }))`,
      })
    }
  }

  async function handle(message: PageMessage): Promise<void> {
    if (message.kind === "zoom") return options.setZoom(message.factor)
    if (message.kind === "newWindow") return options.openWindow(message.address)
    const { call } = message
    try {
      const result =
        message.kind === "filePath"
          ? await readFilePath(call)
          : await options.answer(message.channel, message.values)
      await options.bytesServer.prepare(result)
      deliver({ kind: "answer", call, result })
    } catch (error) {
      deliver({ kind: "failure", call, message: error instanceof Error ? error.message : String(error) })
    }
  }

  /** The browser alone knows where a file object comes from: the port shows it the object, we ask for its place. */
  async function readFilePath(call: number): Promise<string | null> {
    const { result } = await page.send("Runtime.evaluate", {
      expression: `(() => { const detail = { call: ${call} }; dispatchEvent(new CustomEvent("${deliveryEvent}", { detail })); return detail.file })()`,
    })
    if (!result.objectId) return null
    const { path } = await page.send("DOM.getFileInfo", { objectId: result.objectId })
    page.tell("Runtime.releaseObject", { objectId: result.objectId })
    return path || null
  }

  const createEar = () => createPageEar((message) => void handle(message))
  let hear = createEar()
  page.on("Runtime.bindingCalled", ({ name, payload }) => {
    if (name === binding) hear(payload)
  })
  // A page that died in the middle of a message never sends its end.
  page.on("Runtime.executionContextsCleared", () => {
    hear = createEar()
  })
  // The browser keeps what a page logs for as long as we listen to the page.
  page.on("Runtime.consoleAPICalled", () =>
    page.tell("Runtime.releaseObjectGroup", { objectGroup: "console" }),
  )

  const { bridgeScript, pageArguments, screenScale } = options
  const settings = { binding, deliveryEvent, pageArguments, platform: process.platform, screenScale }
  page.tell("Runtime.enable")
  // The browser would look up where each error of the page is made, which takes a third of the page's start.
  page.tell("Runtime.setMaxCallStackSizeToCapture", { size: 0 })
  page.tell("Runtime.addBinding", { name: binding })
  page.tell("Page.addScriptToEvaluateOnNewDocument", { source: portSource(settings, bridgeScript) })
  return { deliver }
}
