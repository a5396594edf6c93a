/**
 * The user's Gmail and Outlook mailboxes, connected by the desktop process and served to the local backend alone.
 *
 * - `caller/`         for whom the bridges act: the signed-in user, and the secret that the backend shares
 * - `connecting/`     consent in the system's browser; the list of the connected mailboxes
 * - `authorization/`  the tokens of each mailbox: obtained, renewed, given up
 * - `tokens/`         where they lie: an encrypted file whose values only the user's keychain opens
 * - `bridge/`         the two loopback servers and their routes
 * - `reading/`        what a mailbox holds, and what changed since the last reading
 * - `sending/`        drafts, sendings, and what became of a sending
 */
import { join } from "node:path"
import type { ProtectedStorage } from "#runtime/desktopRuntime.ts"
import { gmailAuthorization } from "./authorization/gmailAuthorization.ts"
import { createMailboxAuthorization } from "./authorization/mailboxAuthorization.ts"
import { outlookAuthorization } from "./authorization/outlookAuthorization.ts"
import { createGmailBridge } from "./bridge/gmailBridge.ts"
import { createOutlookBridge } from "./bridge/outlookBridge.ts"
import { createMailCaller } from "./caller/mailCaller.ts"
import { createMailSession, type IdentityEnvironment, type MailSession } from "./caller/mailSession.ts"
import { createMailAccounts, type MailAccounts } from "./connecting/mailAccounts.ts"
import { mailHosts, systemClock } from "./environment.ts"
import type { Clock, MailEnvironment, MailHosts } from "./provider.ts"
import { machineIdentifier } from "./tokens/machineIdentifier.ts"
import { getStoreKey, openTokenStore } from "./tokens/tokenStore.ts"
import { tokenVault } from "./tokens/tokenVault.ts"

export type { IdentityEnvironment, MailSession } from "./caller/mailSession.ts"
export type { MainWindow } from "./connecting/mailAccounts.ts"

/** What the desktop process calls. */
export interface MailBridges extends MailAccounts {
  /** Fails when the secret is too short; until it is given, both bridges refuse every request. */
  configureMailCapability(value: string): void
  startGmailBridge(): void
  stopGmailBridge(): void
  startOutlookBridge(): void
  stopOutlookBridge(): void
  /** Told of the page's access token before each of its calls. */
  readonly session: MailSession
}

export interface MailBridgesOptions {
  readonly userDataFolder: string
  readonly protectedStorage: ProtectedStorage
  readonly openExternal: (address: string) => Promise<void>
  /** Asked at each validation of a session: it must answer at once. */
  readonly identityEnvironment: () => IdentityEnvironment
  /** The gateway's address; the providers' own are known. */
  readonly hosts: Partial<MailHosts> & Pick<MailHosts, "gateway">
  readonly log?: (line: string) => void
  readonly fetch?: typeof fetch
  readonly clock?: Clock
}

export function createMailBridges(options: MailBridgesOptions): MailBridges {
  const { userDataFolder, protectedStorage, log = console.log } = options
  const environment: MailEnvironment = {
    fetch: options.fetch ?? fetch,
    clock: options.clock ?? systemClock,
    hosts: mailHosts(options.hosts),
    log,
  }
  const caller = createMailCaller()

  const openVault = (name: string) => {
    const key = () => getStoreKey(name, machineIdentifier())
    return tokenVault(openTokenStore(join(userDataFolder, name), key, log), protectedStorage)
  }
  const gmailVault = openVault("gmail-store")
  const outlookVault = openVault("outlook-store")

  const gmail = createMailboxAuthorization(
    gmailAuthorization("classic", environment),
    gmailVault,
    caller,
    environment.clock,
  )
  const agent = createMailboxAuthorization(
    gmailAuthorization("agent", environment),
    gmailVault,
    caller,
    environment.clock,
  )
  const outlook = createMailboxAuthorization(
    outlookAuthorization(environment),
    outlookVault,
    caller,
    environment.clock,
  )

  const gmailBridge = createGmailBridge({ classic: gmail, agent }, caller, environment)
  const outlookBridge = createOutlookBridge(outlook, caller, environment)

  return {
    ...createMailAccounts({ gmail, "gmail-agent": agent, outlook }, options.openExternal, environment),
    configureMailCapability: caller.configureMailCapability,
    startGmailBridge: gmailBridge.start,
    stopGmailBridge: gmailBridge.stop,
    startOutlookBridge: outlookBridge.start,
    stopOutlookBridge: outlookBridge.stop,
    session: createMailSession(options.identityEnvironment, caller.setMailOwner, environment),
  }
}
