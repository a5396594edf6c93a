import type { NavigationGuards } from "#runtime/desktopRuntime.ts"

interface Surroundings {
  /** Empty once the window is closed. */
  urlCourante(): string
  ouvrirExterne(address: string): void
  estUrlApercuActive(address: string): boolean
  signalerRefus(address: string, reason?: string): void
}

/**
 * Pages show what mail senders, document authors and a language model wrote: a window never leaves the interface, and
 * its frames show nothing but live previews of documents.
 */
export function creerGardes(surroundings: Surroundings): NavigationGuards {
  const { urlCourante, ouvrirExterne, estUrlApercuActive, signalerRefus } = surroundings

  function openOutside(address: string): void {
    if (/^https?:/i.test(address)) ouvrirExterne(address)
  }

  return {
    mainFrame(address) {
      // The route may have changed since the page asked for its reload.
      const isReload = address !== "" && withoutRoute(address) === withoutRoute(urlCourante())
      if (!isReload) openOutside(address)
      return isReload
    },
    subFrame(address) {
      const isPreview = estUrlApercuActive(address)
      if (!isPreview) signalerRefus(address)
      return isPreview
    },
    newWindow: openOutside,
    subFrameLoadFailed(address, description) {
      if (!estUrlApercuActive(address)) return
      signalerRefus(address, `L’aperçu n’a pas pu se charger (${description}).`)
    },
  }
}

function withoutRoute(address: string): string {
  return address.replace(/#.*/s, "")
}
