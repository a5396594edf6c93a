import type { GmailMessage } from "./gmailApi.ts"
import { archiveSelonLibelles, emplacementSelonLibelles, etatDesLibelles, isTrashed } from "./gmailLabels.ts"
import { type MailElement, mergeMailElements } from "./mailElement.ts"

/** One step of a mailbox's history. Messages carry their labels as they are after the change. */
export interface HistoryRecord {
  readonly id?: string
  readonly messagesAdded?: readonly { readonly message?: GmailMessage }[]
  readonly labelsAdded?: readonly LabelChange[]
  readonly labelsRemoved?: readonly LabelChange[]
  readonly messagesDeleted?: readonly { readonly message?: GmailMessage }[]
}

interface LabelChange {
  readonly message?: GmailMessage
  readonly labelIds?: readonly string[]
}

/** What the history says of each message, in the end. */
export function elementsGmail(records: readonly HistoryRecord[]): MailElement[] {
  return mergeMailElements(
    records.flatMap((record) => [
      ...(record.messagesAdded ?? []).flatMap(({ message }) =>
        mailElement(message, etatDesLibelles(message?.labelIds ?? [])),
      ),
      ...(record.labelsAdded ?? []).flatMap(({ message, labelIds = [] }) =>
        mailElement(message, { ...emplacementCourant(message), ...stateAfterAddition(labelIds) }),
      ),
      ...(record.labelsRemoved ?? []).flatMap(({ message, labelIds = [] }) =>
        mailElement(message, { ...emplacementCourant(message), ...stateAfterRemoval(labelIds, message) }),
      ),
      ...(record.messagesDeleted ?? []).flatMap(({ message }) =>
        message?.id
          ? [{ messageId: message.id, threadId: message.threadId ?? "", supprime: true } as const]
          : [],
      ),
    ]),
  )
}

/** Nothing for a draft, for a chat, or when the change says nothing of what is followed. */
function mailElement(message: GmailMessage | undefined, state: Partial<MailElement>): MailElement[] {
  const labels = message?.labelIds ?? []
  if (!message?.id || labels.includes("DRAFT") || labels.includes("CHAT")) return []
  if (Object.keys(state).length === 0) return []
  return [{ messageId: message.id, threadId: message.threadId ?? "", ...state }]
}

function emplacementCourant(message: GmailMessage | undefined): Partial<MailElement> {
  return message?.labelIds ? { emplacement: emplacementSelonLibelles(message.labelIds) } : {}
}

function stateAfterAddition(added: readonly string[]): Partial<MailElement> {
  return {
    ...(added.includes("UNREAD") && { lu: false }),
    ...(added.includes("INBOX") && { archive: false }),
    ...(isTrashed(added) && { corbeille: true }),
  }
}

function stateAfterRemoval(
  removed: readonly string[],
  message: GmailMessage | undefined,
): Partial<MailElement> {
  const left = message?.labelIds ?? []
  return {
    ...(removed.includes("UNREAD") && { lu: true }),
    // Gmail lists no labels for a message that lost its last one: its place must be told all the same.
    ...(removed.includes("INBOX") &&
      archiveSelonLibelles(left) && { archive: true, emplacement: emplacementSelonLibelles(left) }),
    ...(isTrashed(removed) && { corbeille: false }),
  }
}
