/*
 * Connects, lists and disconnects the mailboxes, and turns failures to connect or disconnect into
 * results with a message. A connection takes the consent address from the mailbox's authorization,
 * checks its origin, listens on the provider's loopback port, opens the browser, then hands the
 * code that comes back to the same authorization. One flag, shared by the providers, admits a
 * single connection at a time. Listing stores nothing: each call asks the authorizations again.
 */
import type { EmailAccountSummary, MailConnectResult, MailProvider } from "#common/desktop/orvelDesktop.ts"
import type { MailboxAuthorization } from "../authorization/mailboxAuthorization.ts"
import type { MailEnvironment } from "../provider.ts"
import { captureRedirect, type CaptureResult } from "./loopbackCapture.ts"

/** The window to which the user comes back from the browser. */
export interface MainWindow {
  isClosed(): boolean
  show(): void
  focus(): void
}

export interface MailAccounts {
  listerComptes(): Promise<EmailAccountSummary[]>
  /** Never fails: the result says why there is no connection. */
  connecterCompte(id: string, mainWindow: MainWindow | null): Promise<MailConnectResult>
  deconnecterCompte(id: string): Promise<{ success: boolean; error?: string }>
}

/** Ports and path are those that Google and Microsoft have on record for the application. */
const FOURNISSEURS: Record<MailProvider, { nom: string; port: number; chemin: string }> = {
  gmail: { nom: "Gmail", port: 4847, chemin: "/oauth2callback" },
  "gmail-agent": { nom: "Gmail pour l’agent", port: 4847, chemin: "/oauth2callback" },
  outlook: { nom: "Outlook", port: 4846, chemin: "/oauth2callback" },
}

/**
 * Own keys only: with the "in" operator, inherited names such as "toString" would pass for
 * providers.
 */
const isMailProvider = (id: string): id is MailProvider => Object.hasOwn(FOURNISSEURS, id)

export function createMailAccounts(
  authorizations: Record<MailProvider, MailboxAuthorization>,
  openExternal: (address: string) => Promise<void>,
  { clock, hosts, log }: MailEnvironment,
): MailAccounts {
  let connexionEnCours = false

  async function summary(id: MailProvider): Promise<EmailAccountSummary | null> {
    try {
      if (!authorizations[id].isConnected()) return null
      // A connected mailbox whose address is unknown is still listed, with an empty address.
      const address = (await authorizations[id].getEmail()) ?? ""
      // Both dates are the moment of the listing, not that of the connection.
      const now = clock.now()
      return { id, provider: id, address, displayName: address, createdAt: now, updatedAt: now }
    } catch {
      // Unreadable tokens or locked keychain: a mailbox that cannot serve is not announced.
      return null
    }
  }

  async function connect(id: MailProvider, mainWindow: MainWindow | null): Promise<MailConnectResult> {
    const authorization = authorizations[id]
    const captured = await consentInBrowser(id, await authorization.getAuthUrl(), mainWindow)
    if ("error" in captured) return { success: false, error: captured.error }
    await authorization.handleCallback(captured.code, captured.state)
    const address = (await authorization.getEmail()) ?? ""
    return { success: true, account: { id, provider: id, address } }
  }

  async function consentInBrowser(
    id: MailProvider,
    authUrl: string,
    mainWindow: MainWindow | null,
  ): Promise<CaptureResult> {
    const consent = URL.parse(authUrl)
    if (!consent) return { error: "URL OAuth invalide" }
    const allowed = [hosts.googleAuthorization, hosts.microsoftLogin].map((host) => new URL(host).origin)
    if (!allowed.includes(consent.origin)) return { error: "URL OAuth refusée (hôte non autorisé)" }
    const { port, chemin } = FOURNISSEURS[id]
    const captured = await captureRedirect({
      port,
      path: chemin,
      state: consent.searchParams.get("state") ?? "",
      clock,
      // The browser opens only once the port listens; earlier, a quick redirect could find nobody
      // there.
      onListening: () => {
        // A browser that does not open is only logged: the capture goes on until a redirect or its
        // delay ends it.
        openExternal(authUrl).catch((error: unknown) =>
          log(`[mail] navigateur non ouvert : ${String(error)}`),
        )
      },
    })
    // Checked after the capture, since the window may have closed during the wait. It comes
    // forward after a refusal or an expired delay too.
    if (mainWindow && !mainWindow.isClosed()) {
      mainWindow.show()
      mainWindow.focus()
    }
    return captured
  }

  return {
    async listerComptes() {
      const ids = Object.keys(FOURNISSEURS) as MailProvider[]
      // A mailbox that fails yields null instead of rejecting, so it cannot make the whole list
      // fail. The order stays that of the provider table, whichever answers first.
      const accounts = await Promise.all(ids.map(summary))
      return accounts.filter((account) => account !== null)
    },

    async connecterCompte(id, mainWindow) {
      if (!isMailProvider(id)) return unknownProvider(id)
      if (connexionEnCours) {
        return { success: false, error: "Une connexion est déjà en cours. Terminez-la avant de recommencer." }
      }
      // No await stands between the check and this line, so two calls cannot both get through.
      connexionEnCours = true
      try {
        // The await matters: without it a rejection would escape the catch, and the flag would
        // drop while the connection still runs.
        return await connect(id, mainWindow)
      } catch (error) {
        return { success: false, error: messageOr(error, "Connexion impossible.") }
      } finally {
        connexionEnCours = false
      }
    },

    async deconnecterCompte(id) {
      if (!isMailProvider(id)) return unknownProvider(id)
      try {
        await authorizations[id].disconnect()
        return { success: true }
      } catch (error) {
        return { success: false, error: messageOr(error, "Déconnexion impossible.") }
      }
    },
  }
}

function unknownProvider(id: string): { success: false; error: string } {
  return { success: false, error: `Fournisseur inconnu : ${id}` }
}

function messageOr(error: unknown, otherwise: string): string {
  // An error with an empty message also gets the fallback.
  return (error instanceof Error && error.message) || otherwise
}
