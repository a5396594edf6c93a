/*
 * Connects the page's sign-in channels to whoever can answer them. With an identity service
 * configured, sign-in and status look up the user, then the firm, then set the scope of the
 * storage keys before they answer. Without one, the computer's owner is signed in at once and the
 * account actions are refused. Expected refusals are returned as `{ success: false, msg }`.
 */
import { authHeaders } from "../access/authFetch.ts"
import { backendBaseUrl } from "../access/backendBaseUrl.ts"
import { hostedAuthModule } from "../access/hostedAuth.ts"
import { toRemoteUser } from "#common/identity/remoteUser.ts"
import { isNetworkFailure } from "../access/httpErrors.ts"
import { ipcBridge } from "../bridge/ipcBridge.ts"
import { setKeyScope } from "../storage/tenantStorage.ts"
import { localOwner } from "./localOwner.ts"
import { ensureTenantProvisioned } from "./provisionTenant.ts"

const { remoteAuth } = ipcBridge

const refused = (msg: string) => ({ success: false as const, msg })

/** Answers the sign-in channels of the page: by the identity service when it is configured, else by the local owner. */
export function installRemoteAuthProviders(): void {
  if (hostedAuthModule.isHostedAuthConfigured()) installHostedProviders()
  else installLocalProviders()
}

function installLocalProviders(): void {
  const noAccount = () => refused("Aucun compte cloud sur cette installation.")
  // Serves both status and login, so whatever credentials are typed are ignored.
  const owner = async () => ({ success: true as const, data: { user: await localOwner() } })
  remoteAuth.status.provider(owner)
  remoteAuth.login.provider(owner)
  // There is no session to end here.
  remoteAuth.logout.provider(() => undefined)
  remoteAuth.register.provider(() =>
    refused("Cette installation utilise l'identité locale : aucun compte à créer."),
  )
  remoteAuth.resendVerification.provider(noAccount)
  remoteAuth.deleteAccount.provider(noAccount)
}

function installHostedProviders(): void {
  // The scope is set before the user is returned, so the page has its storage keys in place when
  // it learns who is signed in.
  remoteAuth.status.provider(async () => {
    const user = await hostedAuthModule.currentUser()
    // A known user is not enough: the session has to stand as well.
    if (!user || !(await sessionStands())) return { success: false, data: { user: null } }
    // The provisioning error is left aside here, unlike at login: a user already signed in stays
    // so, with a null firm if none could be found.
    const { tenantId } = await ensureTenantProvisioned()
    setKeyScope({ userId: user.id, tenantId })
    return { success: true, data: { user: toRemoteUser(user) } }
  })

  remoteAuth.login.provider(async ({ username, password }) => {
    const { user, error } = await hostedAuthModule.signInPassword(username.trim(), password)
    if (!user) return refused(error ?? "Identifiants invalides")
    const provisioning = await ensureTenantProvisioned()
    // An error refuses the login, but a null firm without an error does not.
    if (provisioning.error) return refused(provisioning.error)
    setKeyScope({ userId: user.id, tenantId: provisioning.tenantId })
    return { success: true, data: { user: toRemoteUser(user) } }
  })

  remoteAuth.logout.provider(() => hostedAuthModule.signOut())

  remoteAuth.register.provider(async ({ email, password }) => {
    // The error is tested first, because the user may be missing either way; a null user is passed
    // on as null.
    const { user, needsConfirmation, error } = await hostedAuthModule.signUpPassword(email, password)
    if (error) return refused(error)
    return {
      success: true,
      data: { user: user && { ...toRemoteUser(user), emailVerified: !needsConfirmation } },
    }
  })

  remoteAuth.resendVerification.provider(async ({ email }) => {
    // The typed address wins; a blank one falls back on the signed-in user's address, if there is
    // one.
    const address = email?.trim() || (await hostedAuthModule.currentUser())?.email
    if (!address) return refused("Adresse inconnue — ressaisissez-la sur l’écran de connexion.")
    const { error } = await hostedAuthModule.resendSignupCode(address)
    return error ? refused(error) : { success: true }
  })

  remoteAuth.deleteAccount.provider(deleteHostedAccount)
}

/** Without a network the session cannot be renewed, and stands: a user on site stays signed in. */
async function sessionStands(): Promise<boolean> {
  try {
    // No session gives false. A thrown network error gives true, and another error gives false, so
    // only a lost connection keeps an unrenewed session alive.
    return Boolean(await (await hostedAuthModule.hostedAuthClient()).session())
  } catch (error) {
    return isNetworkFailure(error)
  }
}

/**
 * Deletes the account first and signs out after, since the request needs the session's headers.
 */
async function deleteHostedAccount() {
  try {
    const answer = await fetch(`${backendBaseUrl}/api/moex/account`, {
      method: "DELETE",
      headers: await authHeaders(),
    })
    if (!answer.ok) return refused(await deletionRefusal(answer))
    // The account is already gone at this point, so a failed sign-out does not turn the result
    // into a refusal.
    await hostedAuthModule.signOut().catch(() => undefined)
    return { success: true as const, data: {} }
  } catch {
    return refused("Service injoignable — suppression non effectuée.")
  }
}

/**
 * A 409 shows the service's own explanation, but only if both `error` and `code` are strings. A
 * body that is unreadable or shaped otherwise gets the general sentence with the status, as does a
 * 500.
 */
async function deletionRefusal(answer: Response): Promise<string> {
  if (answer.status === 409) {
    const { error, code } = (await answer.json().catch(() => ({}))) as { error?: unknown; code?: unknown }
    if (typeof error === "string" && typeof code === "string") return error
  }
  return `Suppression refusée par le service (code ${answer.status}).`
}
