import type { RunningBrowser } from "../browser/launchBrowser.ts"
import type { ProtocolSession } from "../browser/protocolConnection.ts"
import { launchTemporaryBrowser } from "../browser/temporaryBrowser.ts"

/** A second document often follows the first: starting anew would cost more than printing. */
const WARM_MS = 20_000

interface PrintingBrowser {
  browser: RunningBrowser
  /** They serve again: opening one takes a third of the time of printing. */
  pages: Map<string, "free" | "lent">
  documents: number
  ending: NodeJS.Timeout | undefined
}

export interface BorrowedPage {
  page: ProtocolSession
  browserEnded: Promise<unknown>
  giveBack(): void
}

/** The browser's own setting for every site: 2 is to block. */
const NO_SCRIPTS = { profile: { default_content_setting_values: { javascript: 2 } } }

/** Minimised, so that nothing is drawn for a screen before it is printed. */
const UNSEEN_PAGE = { url: "about:blank", newWindow: true, windowState: "minimized" } as const

let current: PrintingBrowser | null = null

/**
 * Lends a page to one document, in a browser without a display. That browser starts with the first document, serves
 * those that follow, and ends when none came for a while.
 */
export async function borrowPage(): Promise<BorrowedPage> {
  const printing = (current ??= startPrintingBrowser())
  const { connection } = printing.browser
  printing.documents += 1
  clearTimeout(printing.ending)
  function endDocument(): void {
    printing.documents -= 1
    if (printing.documents === 0) printing.ending = setTimeout(endPrintingBrowser, WARM_MS).unref()
  }

  try {
    const targetId = await takePage(printing)
    const { sessionId } = await connection.send("Target.attachToTarget", { targetId, flatten: true })
    const page = connection.session(sessionId)
    // Known before the document gives it back.
    page.on("Inspector.targetCrashed", () => printing.pages.delete(targetId))
    return {
      page,
      browserEnded: printing.browser.ended,
      giveBack() {
        // All that was asked of the page for this document ends with the session.
        connection.tell("Target.detachFromTarget", { sessionId })
        if (printing.pages.has(targetId)) printing.pages.set(targetId, "free")
        endDocument()
      },
    }
  } catch (error) {
    endDocument()
    throw error
  }
}

export async function endPrintingBrowser(): Promise<void> {
  const printing = current
  current = null
  clearTimeout(printing?.ending)
  await printing?.browser.close()
}

function startPrintingBrowser(): PrintingBrowser {
  const browser = launchTemporaryBrowser({ purpose: "mise-en-page", preferences: NO_SCRIPTS })
  const printing: PrintingBrowser = { browser, pages: new Map(), documents: 0, ending: undefined }
  const { connection } = browser
  connection.on("Target.targetCrashed", ({ targetId }) => {
    printing.pages.delete(targetId)
    connection.tell("Target.closeTarget", { targetId })
  })
  connection.tell("Target.setDiscoverTargets", { discover: true })
  void browser.ended.then(() => {
    if (current === printing) current = null
  })
  return printing
}

async function takePage({ browser, pages }: PrintingBrowser): Promise<string> {
  const [free] = [...pages].find(([, state]) => state === "free") ?? []
  const targetId = free ?? (await browser.connection.send("Target.createTarget", UNSEEN_PAGE)).targetId
  pages.set(targetId, "lent")
  return targetId
}
