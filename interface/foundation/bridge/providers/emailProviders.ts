/*
 * Passes mailbox requests to the desktop process and shapes its answers into `success` records.
 * Each handler goes through `mailDesktop`, so the token is read before the desktop is called.
 * Without the needed desktop method, listing gives an empty list, whereas connecting and
 * disconnecting give a failure with a message.
 */
import type { MailProvider } from "#common/desktop/orvelDesktop.ts"
import { hostedAuthModule } from "../../access/hostedAuth.ts"
import { desktopApi } from "../desktopApi.ts"
import { ipcBridge } from "../ipcBridge.ts"

/**
 * `satisfies` checks the entries against `MailProvider`, while the wider `string` type lets
 * `includes` accept an unchecked value.
 */
const MAIL_PROVIDERS: readonly string[] = ["gmail", "gmail-agent", "outlook"] satisfies MailProvider[]

function isMailProvider(value: string): value is MailProvider {
  return MAIL_PROVIDERS.includes(value)
}

/** The desktop process, once it holds the user's present access token: reading the token hands it over. */
async function mailDesktop() {
  await hostedAuthModule.accessTokenOrNull()
  return desktopApi()
}

export function installEmailProviders(): void {
  const { email } = ipcBridge
  email.listAccounts.provider(async () => {
    try {
      // A missing desktop, method or result gives an empty list, as a thrown error does below.
      const accounts = (await (await mailDesktop())?.mailAccounts?.()) ?? []
      return { success: true, data: { accounts } }
    } catch {
      return { success: true, data: { accounts: [] } }
    }
  })
  email.connectAccount.provider(async ({ provider }) => {
    const desktop = await mailDesktop()
    if (!desktop?.mailConnect) {
      return {
        success: false,
        msg: "Connecter une boîte mail nécessite l'application Orvel installée sur l'ordinateur.",
      }
    }
    if (!isMailProvider(provider)) return { success: false, msg: "Fournisseur inconnu." }
    const { success, account, error } = await desktop.mailConnect(provider)
    // A success that brings no account is reported as a failure.
    return success && account
      ? { success, data: { account } }
      : { success: false, msg: error || "Connexion impossible." }
  })
  email.disconnectAccount.provider(async ({ accountId }) => {
    const desktop = await mailDesktop()
    if (!desktop?.mailDisconnect) {
      return { success: false, msg: "Action indisponible hors application desktop." }
    }
    // The account id is a provider name here: `outlook` passes, `imap` is refused before the
    // desktop is asked.
    if (!isMailProvider(accountId)) return { success: false, msg: "Compte inconnu." }
    const { success, error } = await desktop.mailDisconnect(accountId)
    return success ? { success } : { success: false, msg: error || "Déconnexion impossible." }
  })
}
