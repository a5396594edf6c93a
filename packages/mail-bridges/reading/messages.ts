import type { MailLocation } from "./mailElement.ts"
import type { MessagePiece } from "./mailFields.ts"

/** One message read, without the content of its attachments. */
export interface BridgeMessage {
  readonly messageId: string
  readonly threadId: string
  readonly from: string
  readonly subject: string
  /** ISO 8601. */
  readonly date: string
  readonly body: string
  readonly pieces: readonly MessagePiece[]
  readonly to?: readonly string[]
  readonly cc?: readonly string[]
  readonly lu?: boolean
  readonly archive?: boolean
  readonly emplacement?: MailLocation
  readonly corbeille?: boolean
  readonly envoye?: boolean
  readonly internetId?: string
}

export interface ThreadReading {
  readonly threadId: string
  readonly subject: string
  readonly messages: readonly {
    readonly from: string
    readonly to: string
    readonly date: string
    readonly body: string
  }[]
  /** How many of the first messages were left out. */
  readonly messagesOmis?: number
}

export interface AttachmentContent {
  readonly filename: string
  readonly mimeType: string
  /** Base64: URL-safe from Gmail, standard from Outlook. */
  readonly data: string
}

/** A message or a conversation in a list. */
export interface SearchHit {
  readonly messageId: string
  readonly threadId: string
  readonly from: string
  readonly to: string
  readonly subject: string
  readonly date: string
  readonly snippet: string
}

export interface ReleveEntry {
  readonly messageId: string
  readonly threadId: string
}

export interface MailboxLabel {
  readonly id: string
  readonly name: string
  readonly type?: "folder"
  readonly messageCount?: number
}

/** What to change on every message of a thread; an absent field changes nothing. */
export interface ThreadGesture {
  readonly lu?: boolean
  readonly archive?: boolean
}

export const SEARCH_MAX = 20

/** How many identifiers one listing may answer. */
export function releveBound(max = RELEVE_MAX): number {
  return Math.min(Math.max(max, 1), RELEVE_MAX)
}

const RELEVE_MAX = 200
