/*
 * Answers three channels that open, close and bring forward planning windows, found again by a key
 * the page supplies. The map holds promises rather than windows, so a request arriving during an
 * opening waits for it instead of opening a second one. Values from the page are checked or
 * shortened before use.
 */
import type { ChannelRegistry, DesktopWindow } from "#runtime/desktopRuntime.ts"
import type { AppWindowOpener } from "./appWindow.ts"

/**
 * Keys are cut to this length on each channel, so two that differ only after 120 characters name
 * the same window.
 */
const KEY_LENGTH = 120
const TITLE_LENGTH = 120
/**
 * The `?` is required, and no second `#` or `/` may follow: `/planning?vue=jour` passes,
 * `/planning` doesn't.
 */
const PLANNING_ROUTE = /^\/planning\?[\w=&%.-]*$/

/** The windows into which a planning can be moved: at most one for each key that the planning screen gives. */
export function registerPlanningWindows(channels: ChannelRegistry, openAppWindow: AppWindowOpener): void {
  const secondaires = new Map<string, Promise<DesktopWindow>>()

  async function open(requester: DesktopWindow, cle: string, hash: string, title: string): Promise<void> {
    const opening = openAppWindow({
      title,
      width: 1440,
      height: 900,
      minimumWidth: 760,
      minimumHeight: 480,
      hash,
    })
    // Stored before the first await: two quick requests for one key would otherwise both find the
    // map empty.
    secondaires.set(cle, opening)
    try {
      const window = await opening
      window.onClosed(() => {
        secondaires.delete(cle)
        requester.send("orvel:fenetreFermee", cle)
      })
      await window.whenReadyToShow()
      window.show()
    } catch (error) {
      // A failed opening must not stay in the map, or later requests for this key would await the
      // same rejection.
      secondaires.delete(cle)
      throw error
    }
  }

  channels.handle("orvel:ouvrirFenetre", async (requester, request) => {
    const { cle, hash, titre } = (request ?? {}) as Record<string, unknown>
    const key = shortText(cle, KEY_LENGTH)
    if (key === "" || typeof hash !== "string" || !PLANNING_ROUTE.test(hash)) return false
    const existing = secondaires.get(key)
    if (existing) (await existing).focus()
    else await open(requester, key, hash, shortText(titre, TITLE_LENGTH) || "Orvel — Planning")
    return true
  })

  channels.handle("orvel:fermerFenetre", async (_requester, cle) => {
    const window = await secondaires.get(shortText(cle, KEY_LENGTH))
    window?.close()
    return true
  })

  channels.handle("orvel:montrerFenetre", async (_requester, cle) => {
    const window = await secondaires.get(shortText(cle, KEY_LENGTH))
    window?.focus()
    return window !== undefined
  })
}

function shortText(value: unknown, length: number): string {
  return typeof value === "string" ? value.slice(0, length) : ""
}
