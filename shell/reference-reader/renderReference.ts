/*
 * Opens a hidden page whose requests all pass through bounded traffic, waits for it to calm down,
 * then reads its markup. The address is judged once before the page opens, and again by each
 * fetch, redirects included. One signal joins the caller's and this call's own end, and stops both
 * page and fetches.
 */
import { setTimeout as wait } from "node:timers/promises"
import { openHiddenPage } from "#runtime/reading/hiddenPage.ts"
import { fetchPage } from "./fetchPage.ts"
import { createPageTraffic } from "./pageTraffic.ts"
import { resolvePublic } from "./resolvePublic.ts"

/**
 * A page that answers with an error status is still a result; it is then incomplete.
 */
export interface ReferenceResult {
  html: string
  finalUrl: string
  status: number
  /** Something wasn't obtained, or the page was still loading. */
  incomplete: boolean
  warnings: string[]
}

const LONGEST_MARKUP = 2_000_000
const SETTLING_MS = 8_000
const POLLING_MS = 100

/** Reads a public page as a browser shows it once its scripts have run. */
export async function renderReference(
  url: string,
  signal: AbortSignal,
  resolveTarget = resolvePublic,
): Promise<ReferenceResult> {
  await resolveTarget(url)
  const ending = new AbortController()
  const life = AbortSignal.any([signal, ending.signal])
  try {
    const traffic = createPageTraffic(
      (request, fetching, onBytes) => fetchPage(request, fetching, onBytes, resolveTarget),
      life,
    )
    const page = await openHiddenPage(traffic.answer, life)
    await page.load(url)
    const deadline = performance.now() + SETTLING_MS
    // Quiet needs 750 ms without traffic, so even a simple page takes several rounds of 100 ms. A
    // page that never stops is read after 8 seconds.
    while (!traffic.isQuiet() && performance.now() < deadline) await wait(POLLING_MS, undefined, { signal })
    // Noted before the read, so that the warning speaks of the moment the wait ended.
    const isSettled = traffic.isQuiet()
    const { markup, address } = await page.read(LONGEST_MARKUP)
    if (markup === null) throw new Error("Page rendue supérieure à deux millions de caractères.")

    const missing = traffic.missing()
    const warnings = [
      ...(missing > 0 ? [`${missing} ressource(s) non obtenue(s) pendant le rendu.`] : []),
      ...(isSettled ? [] : ["La page continue de charger ; capture partielle."]),
    ]
    const incomplete = warnings.length > 0
    return { html: markup, finalUrl: address, status: traffic.status(), incomplete, warnings }
  } catch (error) {
    // What breaks in a page that is being closed says nothing of why.
    signal.throwIfAborted()
    throw error
  } finally {
    // Runs after a success too: nothing of the page may go on fetching once the result is given.
    ending.abort()
  }
}
