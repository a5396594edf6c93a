import { onDocumentLoaded } from "../browser/onDocumentLoaded.ts"
import type { ProtocolConnection } from "../browser/protocolConnection.ts"
import { launchIsolatedBrowser } from "./isolatedBrowser.ts"

/** One thing that the page asks of the web. */
export interface PageRequest {
  url: string
  method: string
  userAgent?: string
  /** The page itself, rather than a part of it. */
  isPage: boolean
}

export interface PageAnswer {
  status: number
  headers: Record<string, string>
  body: Uint8Array
}

export interface HiddenPage {
  /** Resolves once the page and its parts have loaded. */
  load(address: string): Promise<void>
  /** The document as its scripts have made it; no markup when it is longer than asked. */
  read(longest: number): Promise<{ address: string; markup: string | null }>
}

/**
 * Opens a page that nobody sees and that gets from the web what `answer` gives it, and nothing else. The signal ends it,
 * whatever it is doing.
 */
export async function openHiddenPage(
  answer: (request: PageRequest) => Promise<PageAnswer>,
  signal: AbortSignal,
): Promise<HiddenPage> {
  signal.throwIfAborted()
  const browser = launchIsolatedBrowser()
  signal.addEventListener("abort", () => void browser.close())
  const { connection } = browser
  // Its memory is all that such a context writes to.
  const { browserContextId } = await connection.send("Target.createBrowserContext", {})
  await connection.send("Browser.setDownloadBehavior", { behavior: "deny", browserContextId })
  const { targetId } = await connection.send("Target.createTarget", {
    url: "about:blank",
    browserContextId,
  })
  const { sessionId } = await connection.send("Target.attachToTarget", { targetId, flatten: true })
  await answerRequests(connection, targetId, answer)

  const page = connection.session(sessionId)
  const loaded = Promise.withResolvers<void>()
  onDocumentLoaded(page, loaded.resolve)
  page.on("Inspector.targetCrashed", () => void browser.close())
  // A message box would hold the page until somebody answers.
  page.on("Page.javascriptDialogOpening", () => page.tell("Page.handleJavaScriptDialog", { accept: false }))
  await page.send("Page.enable")

  return {
    async load(address) {
      const { errorText } = await page.send("Page.navigate", { url: address })
      if (errorText) throw new Error(errorText)
      const end = browser.ended.then(() => Promise.reject(new Error("Le navigateur s’est arrêté.")))
      await Promise.race([loaded.promise, end])
    },
    async read(longest) {
      // In a world apart, where the page's scripts have replaced nothing.
      const { executionContextId } = await page.send("Page.createIsolatedWorld", { frameId: targetId })
      const { result } = await page.send("Runtime.evaluate", {
        expression: `(${readDocument})(${longest})`,
        contextId: executionContextId,
        returnByValue: true,
      })
      return result.value as ReturnType<typeof readDocument>
    },
  }
}

/** Runs in the page, from its source text. */
function readDocument(longest: number): { address: string; markup: string | null } {
  const markup = document.documentElement.outerHTML
  return { address: location.href, markup: markup.length > longest ? null : markup }
}

async function answerRequests(
  connection: ProtocolConnection,
  pageFrame: string,
  answer: (request: PageRequest) => Promise<PageAnswer>,
): Promise<void> {
  connection.on("Fetch.requestPaused", async ({ requestId, request, resourceType, frameId }) => {
    const refuse = () => connection.tell("Fetch.failRequest", { requestId, errorReason: "BlockedByClient" })
    // Icons, workers and prefetches are of the type « Other ».
    if (!/^https?:/.test(request.url) || resourceType === "Other") return refuse()
    try {
      const { status, headers, body } = await answer({
        url: request.url,
        method: request.method,
        userAgent: request.headers["User-Agent"],
        isPage: resourceType === "Document" && frameId === pageFrame,
      })
      await connection.send("Fetch.fulfillRequest", {
        requestId,
        responseCode: status,
        responseHeaders: Object.entries(headers).map(([name, value]) => ({ name, value })),
        body: Buffer.from(body).toString("base64"),
      })
    } catch {
      refuse()
    }
  })
  await connection.send("Fetch.enable", { patterns: [{ urlPattern: "*" }] })
}
