import { mkdirSync, writeFileSync } from "node:fs"
import { join } from "node:path"
import { findBrowser } from "../browser/findBrowser.ts"
import { launchBrowser, type RunningBrowser } from "../browser/launchBrowser.ts"
import { createTemporaryProfile, removeProfile } from "../browser/temporaryProfile.ts"

/** A second document often follows the first: starting anew would cost more than printing. */
const WARM_MS = 20_000

interface PrintingBrowser {
  browser: RunningBrowser
  documents: number
  ending: NodeJS.Timeout | undefined
}

/** The browser's own setting for every site: 2 is to block. */
const NO_SCRIPTS = { profile: { default_content_setting_values: { javascript: 2 } } }

let current: PrintingBrowser | null = null

/**
 * The browser without a display that lays documents out. It starts with the first document, serves those that follow,
 * and ends when none came for a while.
 */
export function borrowPrintingBrowser(): { browser: RunningBrowser; giveBack(): void } {
  const printing = (current ??= startPrintingBrowser())
  printing.documents += 1
  clearTimeout(printing.ending)
  return {
    browser: printing.browser,
    giveBack() {
      printing.documents -= 1
      if (printing.documents === 0) printing.ending = setTimeout(endPrintingBrowser, WARM_MS).unref()
    },
  }
}

export async function endPrintingBrowser(): Promise<void> {
  const printing = current
  current = null
  clearTimeout(printing?.ending)
  await printing?.browser.close()
}

function startPrintingBrowser(): PrintingBrowser {
  const executable = findBrowser()
  const profile = createTemporaryProfile("mise-en-page")
  mkdirSync(join(profile, "Default"))
  writeFileSync(join(profile, "Default", "Preferences"), JSON.stringify(NO_SCRIPTS))
  const browser = launchBrowser({ executable, profile, headless: true })
  const printing = { browser, documents: 0, ending: undefined }
  void browser.ended.then(() => {
    if (current === printing) current = null
    removeProfile(profile)
  })
  return printing
}
