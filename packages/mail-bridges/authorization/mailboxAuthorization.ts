import type { MailCaller } from "../caller/mailCaller.ts"
import type { Clock, MailboxAccess } from "../provider.ts"
import type { TokenVault } from "../tokens/tokenVault.ts"
import {
  type AuthorizationFlow,
  type ConsentPage,
  consentAddress,
  PKCE_STATE_TTL_MS,
  startFlow,
} from "./authorizationFlow.ts"
import type { TokenAnswer } from "./gateway.ts"

/** The connection of one mailbox, for the user who is signed in. */
export interface MailboxAuthorization extends MailboxAccess {
  getAuthUrl(): Promise<string>
  handleCallback(code: string, state: string | null): Promise<void>
  isConnected(): boolean
  getEmail(): Promise<string | null>
  disconnect(): Promise<void>
}

/** What every stored record has, beside the provider's own fields. */
export interface OwnedTokens {
  /** Key of the user who connected the mailbox; absent from records of earlier versions. */
  readonly orvel_owner?: string
}

export interface TokenReading {
  readonly accessToken?: string
  readonly refreshToken?: string
  /** Milliseconds since the epoch. */
  readonly expiry?: number
  readonly address?: string
}

/** What sets one provider's connection apart from the others. */
export interface AuthorizationProvider<Tokens extends OwnedTokens> {
  readonly storeKey: string
  /** An access token that has no more milliseconds than this left is renewed. */
  readonly renewalMargin: number
  /** Whether a disconnection also forgets a record that names no owner. */
  readonly forgetsUnowned: boolean
  readonly texts: {
    readonly signInFirst: string
    readonly noPendingFlow: string
    readonly flowExpired: string
    readonly stateMismatch: string
    readonly cancelled: string
    readonly noTokenObtained: string
    readonly notConnected: string
    readonly overtaken: string
    readonly noTokenLeft: string
  }
  consentPage(): Promise<ConsentPage>
  exchange(code: string, flow: AuthorizationFlow): Promise<TokenAnswer>
  renew(refreshToken: string, tokens: Tokens): Promise<TokenAnswer>
  firstTokens(owner: string, flow: AuthorizationFlow): Tokens
  toStoredTokens(answer: TokenAnswer, previous: Tokens): Tokens
  read(tokens: Tokens): TokenReading
  /** Whether the record can serve this connection. */
  accepts?(tokens: Tokens): boolean
  /** Fails when the provider would no longer honour the record. */
  verify?(tokens: Tokens): Promise<void>
  /** For a provider whose tokens don't say whose mailbox it is. */
  readonly mailboxAddress?: {
    ask(accessToken: string): Promise<string | null>
    remember(tokens: Tokens, address: string): Tokens
  }
  /** Tells the provider of a disconnection; never fails. */
  signOut?(accessToken: string): Promise<void>
}

export function createMailboxAuthorization<Tokens extends OwnedTokens>(
  provider: AuthorizationProvider<Tokens>,
  vault: TokenVault,
  caller: Pick<MailCaller, "currentMailOwner" | "currentMailOwnerEmail" | "onMailOwnerChange">,
  clock: Clock,
): MailboxAuthorization {
  const { storeKey, texts } = provider
  let pendingFlow: AuthorizationFlow | null = null
  let renewal: Promise<string> | null = null
  /** Changes with the owner and with the connection: work begun under another one must store nothing. */
  let generation = 0

  function begin(): void {
    generation += 1
    pendingFlow = null
    renewal = null
  }
  caller.onMailOwnerChange(begin)

  const storedTokens = () => vault.get(storeKey) as Tokens | undefined

  /** The record of the current owner, or null. */
  function ownTokens(): Tokens | null {
    const owner = caller.currentMailOwner()
    let tokens = owner ? storedTokens() : undefined
    if (!tokens) return null
    if (!tokens.orvel_owner && isOwnersAddress(provider.read(tokens).address)) {
      tokens = { ...tokens, orvel_owner: owner }
      vault.set(storeKey, tokens)
    }
    return tokens.orvel_owner === owner && (provider.accepts?.(tokens) ?? true) ? tokens : null
  }

  function isOwnersAddress(address: string | undefined): boolean {
    return address !== undefined && address.toLowerCase() === caller.currentMailOwnerEmail()
  }

  /** Waits for outside work, and fails when the connection is no longer the one for which it began. */
  async function stillCurrent<Result>(work: Promise<Result>, failure: string): Promise<Result> {
    const started = generation
    const result = await work
    if (generation !== started) throw new Error(failure)
    return result
  }

  async function getAuthUrl(): Promise<string> {
    if (!caller.currentMailOwner()) throw new Error(texts.signInFirst)
    // Said now rather than after a consent whose tokens could not be kept.
    vault.requireVault()
    const page = await stillCurrent(provider.consentPage(), "Session Orvel remplacée.")
    pendingFlow = startFlow(page, clock.now())
    return consentAddress(page, pendingFlow)
  }

  async function handleCallback(code: string, state: string | null): Promise<void> {
    const flow = pendingFlow
    // A flow serves once, whatever follows.
    pendingFlow = null
    if (!flow) throw new Error(texts.noPendingFlow)
    if (clock.now() - flow.createdAt > PKCE_STATE_TTL_MS) throw new Error(texts.flowExpired)
    if (state !== flow.state) throw new Error(texts.stateMismatch)
    const answer = await stillCurrent(provider.exchange(code, flow), texts.cancelled)
    if (!answer.access_token) throw new Error(texts.noTokenObtained)
    vault.set(
      storeKey,
      provider.toStoredTokens(answer, provider.firstTokens(caller.currentMailOwner(), flow)),
    )
    begin()
  }

  async function accessToken(): Promise<string> {
    let tokens = ownTokens()
    if (tokens && provider.verify) {
      await stillCurrent(provider.verify(tokens), texts.overtaken)
      // Another request may have renewed them meanwhile.
      tokens = ownTokens()
    }
    if (!tokens) throw new Error(texts.notConnected)
    const { accessToken, refreshToken, expiry = 0 } = provider.read(tokens)
    if (accessToken && expiry - clock.now() > provider.renewalMargin) return accessToken
    if (refreshToken) return (renewal ??= renew(refreshToken, tokens))
    if (accessToken) return accessToken
    throw new Error(texts.noTokenLeft)
  }

  function renew(refreshToken: string, tokens: Tokens): Promise<string> {
    const running = stillCurrent(provider.renew(refreshToken, tokens), texts.overtaken)
      .then((answer) => {
        const renewed = provider.toStoredTokens(answer, storedTokens() ?? tokens)
        vault.set(storeKey, renewed)
        const { accessToken } = provider.read(renewed)
        if (!accessToken) throw new Error(texts.noTokenLeft)
        return accessToken
      })
      .finally(() => {
        if (renewal === running) renewal = null
      })
    return running
  }

  async function getEmail(): Promise<string | null> {
    const tokens = ownTokens()
    if (!tokens) return null
    const known = provider.read(tokens).address ?? null
    if (!provider.mailboxAddress) return known
    try {
      const asked = accessToken().then(provider.mailboxAddress.ask)
      const address = await stillCurrent(asked, texts.overtaken)
      const current = storedTokens()
      if (address && address !== known && current) {
        vault.set(storeKey, provider.mailboxAddress.remember(current, address))
      }
      return address
    } catch {
      return null
    }
  }

  async function disconnect(): Promise<void> {
    begin()
    const tokens = storedTokens()
    if (!tokens) return
    const owned = tokens.orvel_owner
      ? tokens.orvel_owner === caller.currentMailOwner()
      : provider.forgetsUnowned
    if (!owned) return
    // Forgotten before the provider is told: a mailbox connected during that call must stay.
    vault.delete(storeKey)
    const { accessToken } = provider.read(tokens)
    if (accessToken) await provider.signOut?.(accessToken)
  }

  return {
    getAuthUrl,
    handleCallback,
    accessToken,
    isConnected: () => ownTokens() !== null,
    getEmail,
    disconnect,
  }
}
