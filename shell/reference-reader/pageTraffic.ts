import type { PageAnswer, PageRequest } from "#runtime/reading/hiddenPage.ts"
import { textAnswer, type fetchPage } from "./fetchPage.ts"

const RESOURCES = 100
const PAGE_BYTES = 20 * 1024 * 1024
const QUIET_MS = 750

export interface PageTraffic {
  answer(request: PageRequest): Promise<PageAnswer>
  /** Nothing is on its way, and nothing has been for a moment. */
  isQuiet(): boolean
  /** How many things the page asked for and didn't get. */
  missing(): number
  /** Of the page itself; 0 until it has one. */
  status(): number
}

/** All that one page exchanges with the web, within its bounds. */
export function createPageTraffic(
  fetchResource: (...values: Parameters<typeof fetchPage>) => Promise<PageAnswer>,
  signal: AbortSignal,
): PageTraffic {
  const spending = new AbortController()
  const fetching = AbortSignal.any([signal, spending.signal])
  let asked = 0
  let missing = 0
  let bytes = 0
  let inFlight = 0
  let lastActivity = performance.now()
  let status = 0

  function countBytes(count: number): void {
    bytes += count
    if (bytes > PAGE_BYTES) spending.abort(new Error("Budget de page atteint."))
    fetching.throwIfAborted()
  }

  async function fetchWithinBudget(request: PageRequest): Promise<PageAnswer> {
    asked += 1
    if (asked > RESOURCES) throw new Error("Budget de page atteint.")
    fetching.throwIfAborted()
    return await fetchResource(request, fetching, countBytes)
  }

  return {
    async answer(request) {
      inFlight += 1
      lastActivity = performance.now()
      const answer = await fetchWithinBudget(request).catch(() => textAnswer(502, "Ressource indisponible"))
      if (answer.status >= 400) missing += 1
      if (request.isPage) status = answer.status
      inFlight -= 1
      lastActivity = performance.now()
      return answer
    },
    isQuiet: () => inFlight === 0 && performance.now() - lastActivity >= QUIET_MS,
    missing: () => missing,
    status: () => status,
  }
}
