/*
 * Registers the channels through which a page reaches the mail bridges, each behind the same check
 * of the calling window. The bridges are asked for again at each call, so they may still be null
 * at registration.
 */
import type { MailBridges } from "#mail-bridges/index.ts"
import type { ChannelRegistry } from "#runtime/desktopRuntime.ts"
import { errorMessage } from "../errorMessage.ts"
import type { MainWindow } from "../windows/mainWindow.ts"

const UNAVAILABLE = {
  success: false,
  error: "La messagerie n'est pas disponible dans cette installation.",
}

/** Mailboxes answer the main window alone. */
export function registerMailChannels(
  channels: ChannelRegistry,
  mainWindow: MainWindow,
  bridges: () => MailBridges | null,
): void {
  function handle(channel: string, handler: (value: unknown) => unknown): void {
    channels.handle(channel, async (window, value) => {
      // When no main window comes out of the wait, allowed?.id is undefined and the call is
      // refused.
      const allowed = await mainWindow.settled()
      if (window.id !== allowed?.id) throw new Error("Fenêtre Orvel non autorisée.")
      return handler(value)
    })
  }

  // Nothing is caught here: a rejected session reaches the page as an error.
  handle("orvel:mailSession", (token) => bridges()?.session.set(token))
  handle("orvel:mailAccounts", async () => {
    try {
      // The await has to stay inside the try, or a rejection would pass by the catch and reach the
      // page.
      return (await bridges()?.listerComptes()) ?? []
    } catch (error) {
      console.error(`[mail] liste des comptes impossible: ${errorMessage(error)}`)
      return []
    }
  })
  handle(
    "orvel:mailConnect",
    (provider) => bridges()?.connecterCompte(String(provider ?? ""), mainWindow.current()) ?? UNAVAILABLE,
  )
  handle(
    "orvel:mailDisconnect",
    (provider) => bridges()?.deconnecterCompte(String(provider ?? "")) ?? UNAVAILABLE,
  )
}
