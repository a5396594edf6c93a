/**
 * What every function of the package receives from outside, and the little that reading and sending know of a mailbox.
 *
 * A bridge makes the operations of a mailbox anew for every request, from four functions that all take
 * `(environment: MailEnvironment, access: MailboxAccess)` and answer a record of operations:
 * `gmailReading` and `outlookReading` (`reading/gmailReading.ts`, `reading/outlookReading.ts`), `gmailSending` and
 * `outlookSending` (`sending/gmailSending.ts`, `sending/outlookSending.ts`).
 */
export interface MailEnvironment {
  readonly fetch: typeof fetch
  readonly clock: Clock
  readonly hosts: MailHosts
  readonly log: (line: string) => void
}

export interface Clock {
  /** Milliseconds since the epoch. */
  now(): number
  /** Runs `action` once after the delay, unless the answered function is called first. Never keeps the process alive. */
  after(milliseconds: number, action: () => void): () => void
}

/** Root addresses, without a slash at the end. */
export interface MailHosts {
  readonly gmail: string
  readonly googleAuthorization: string
  readonly googleUserInfo: string
  /** With the version: paths begin at `/me`. */
  readonly graph: string
  readonly microsoftLogin: string
  /** The hosted service that exchanges and renews the tokens. */
  readonly gateway: string
}

/** One connected mailbox. Ask for the token before each provider request: it is renewed when it must be. */
export interface MailboxAccess {
  accessToken(): Promise<string>
}

/** A provider answered with a refusal. Anything else thrown (network, time limit) leaves the outcome unknown. */
export class ProviderError extends Error {
  override readonly name = "ProviderError"
  readonly status: number

  constructor(status: number, message: string) {
    super(message)
    this.status = status
  }
}

/** A draft as the simple routes ask for it. Gmail names the thread `threadId`, Outlook `conversationId`. */
export interface SimpleDraftRequest {
  readonly to?: string
  readonly cc?: string
  readonly subject: string
  readonly body: string
  readonly threadId?: string
  readonly conversationId?: string
  /** Never empty. */
  readonly attachments?: readonly DraftAttachment[]
}

export interface DraftAttachment {
  readonly filename: string
  readonly mimeType: string
  readonly base64: string
}
