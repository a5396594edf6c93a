import type { MailboxAccess, MailEnvironment } from "../provider.ts"
import { type ProviderApi, providerApi } from "./providerApi.ts"

export interface GmailMessage {
  readonly id?: string
  readonly threadId?: string
  readonly labelIds?: readonly string[]
  readonly snippet?: string
  readonly internalDate?: string
  readonly payload?: GmailPart
}

export interface GmailPart {
  readonly mimeType?: string
  readonly filename?: string
  readonly headers?: readonly GmailHeader[]
  readonly body?: { readonly data?: string; readonly attachmentId?: string; readonly size?: number }
  readonly parts?: readonly GmailPart[]
}

export interface GmailHeader {
  readonly name?: string
  readonly value?: string
}

/** Paths are those of the user's own mailbox. */
export function gmailApi(environment: MailEnvironment, access: MailboxAccess): ProviderApi {
  return providerApi(environment, access, {
    name: "Gmail",
    root: environment.hosts.gmail,
    refusalStatus: (status, answer) => (status === 403 && isQuotaRefusal(answer) ? 429 : status),
  })
}

export const GMAIL_MAILBOX = "/gmail/v1/users/me"

/** Value of the first header of that name, in any case; empty when there is none. */
export function getHeader(headers: readonly GmailHeader[] | undefined, name: string): string {
  const wanted = name.toLowerCase()
  return headers?.find((header) => header.name?.toLowerCase() === wanted)?.value ?? ""
}

/** Gmail says "forbidden" for a quota too; taken as such, the user would be asked to connect the mailbox again. */
function isQuotaRefusal(answer: unknown): boolean {
  const reasons = (answer as { error?: { errors?: { reason?: string }[] } } | null)?.error?.errors ?? []
  return reasons.some(({ reason }) => /^(user)?(rateLimit|quota|dailyLimit)Exceeded/i.test(reason ?? ""))
}
