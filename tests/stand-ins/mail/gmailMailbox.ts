/*
 * Holds messages, drafts, attachments and labels in maps, and writes each arrival, removal and
 * label change into a numbered history. A mail enters through `receive`, which gives it an id,
 * builds its Gmail payload and records it; drafts and sent mails take the same way. Messages,
 * drafts and attachments draw their ids from one counter. That counter and the length of the
 * history also tell `search` whether its last result still holds, so changes have to go through
 * these functions and not straight into the maps.
 */
import type { GmailMessage, GmailPart } from "#mail-bridges/reading/gmailApi.ts"
import type { HistoryRecord } from "#mail-bridges/reading/gmailHistory.ts"
import { type MailContent, readRawMail } from "./mailContent.ts"
import { mailSearch, type SearchableMail } from "./mailSearch.ts"

export interface StoredGmail extends SearchableMail {
  id: string
  threadId: string
  labels: Set<string>
  payload: GmailPart
}

/**
 * Ids count up from here in hexadecimal: the first one given is "18c000000001".
 */
const FIRST_ID = 0x18c0_0000_0000

/** A Gmail mailbox in memory, with the history of its changes. */
export function gmailMailbox(address: string, now: () => number) {
  const messages = new Map<string, StoredGmail>()
  const drafts = new Map<string, { messageId: string; raw: Buffer }>()
  const attachments = new Map<string, Buffer>()
  const history: HistoryRecord[] = []
  const userLabels = new Map<string, string>()
  /** The mails that left, as they left. */
  const sent: Buffer[] = []
  let lastId = FIRST_ID
  // Id just before the first record still kept. The record at index 0 has the id `firstHistory +
  // 1`, and the other functions count on this.
  let firstHistory = 0
  let lastSearch = { key: "", found: [] as StoredGmail[] }

  const newId = () => (++lastId).toString(16)

  function summary({ id, threadId, labels }: StoredGmail): GmailMessage {
    return { id, threadId, ...(labels.size > 0 && { labelIds: [...labels] }) }
  }

  function record(change: HistoryRecord): void {
    history.push({ id: String(firstHistory + history.length + 1), ...change })
  }

  /** Puts a mail in the mailbox; by default a new one, unread in the inbox. */
  function receive(
    content: MailContent,
    { labels = ["INBOX", "UNREAD"], threadId }: { labels?: string[]; threadId?: string } = {},
  ): StoredGmail {
    const id = newId()
    const date = content.date ?? new Date(now())
    const messageId = content.messageId ?? `<${id}@stand-in.test>`
    // The order of the spreads matters: `from` is only a default that the content may replace,
    // while id, thread and labels win over any that come along in the content, as they do when a
    // draft is sent.
    const message: StoredGmail = {
      from: address,
      ...content,
      date,
      messageId,
      id,
      threadId: threadId ?? id,
      labels: new Set(labels),
      payload: {},
      // Worked out at each reading, so that the places follow later changes of the labels.
      get places() {
        return placesOf(this.labels)
      },
    }
    // Filled in afterwards, because the headers need the date and message id settled above. Each
    // attachment takes an id of its own: after message 18c000000001 the first is
    // "ANGjdJ-18c000000002".
    message.payload = payloadOf(message, (bytes) => {
      const attachmentId = `ANGjdJ-${newId()}`
      attachments.set(attachmentId, bytes)
      return attachmentId
    })
    messages.set(id, message)
    record({ messagesAdded: [{ message: summary(message) }] })
    return message
  }

  function remove(id: string): void {
    const message = messages.get(id)
    if (!message) return
    messages.delete(id)
    record({ messagesDeleted: [{ message: summary(message) }] })
  }

  function changeLabels(id: string, added: readonly string[], removed: readonly string[]): void {
    const message = messages.get(id)!
    // Only real changes count. Adding INBOX and UNREAD to a message that has INBOX records UNREAD
    // alone, and a call that changes nothing leaves no record. The message must exist.
    const gained = added.filter((label) => !message.labels.has(label))
    const lost = removed.filter((label) => message.labels.has(label))
    for (const label of gained) message.labels.add(label)
    for (const label of lost) message.labels.delete(label)
    // Both records are written after both loops, so each shows the final labels.
    if (gained.length > 0) record({ labelsAdded: [{ message: summary(message), labelIds: gained }] })
    if (lost.length > 0) record({ labelsRemoved: [{ message: summary(message), labelIds: lost }] })
  }

  async function createDraft(raw: Buffer, threadId?: string): Promise<string> {
    const message = receive(await readRawMail(raw), { labels: ["DRAFT"], threadId })
    const draftId = `r-${newId()}`
    drafts.set(draftId, { messageId: message.id, raw })
    return draftId
  }

  /** The draft gives way to a sent message of the same thread. Undefined for a draft that is no more. */
  function sendDraft(draftId: string): StoredGmail | undefined {
    const draft = drafts.get(draftId)
    if (!draft) return undefined
    // Read before the removal below, which takes the message out of the map. The sent message gets
    // a new id but keeps the draft's thread, date and message id.
    const message = messages.get(draft.messageId)!
    drafts.delete(draftId)
    remove(message.id)
    sent.push(draft.raw)
    const { threadId, payload: _, places: __, ...content } = message
    return receive(content, { labels: ["SENT"], threadId })
  }

  function search(query: string, withTrash: boolean): StoredGmail[] {
    // A new id or a longer history changes the key. Otherwise the same array is returned, which
    // spares a new search for each page of a long list.
    const key = JSON.stringify([query, withTrash, lastId, history.length])
    if (key !== lastSearch.key) {
      const matches = mailSearch(query, now())
      const shown = (mail: StoredGmail) => withTrash || !(mail.labels.has("TRASH") || mail.labels.has("SPAM"))
      lastSearch = {
        key,
        found: [...messages.values()].filter((mail) => shown(mail) && matches(mail)).reverse(),
      }
    }
    return lastSearch.found
  }

  return {
    address,
    messages,
    drafts,
    attachments,
    userLabels,
    sent,
    receive,
    remove,
    changeLabels,
    createDraft,
    sendDraft,
    search,
    summary,
    historyId: () => String(firstHistory + history.length),
    /** Undefined when Gmail no longer goes back that far. */
    historySince: (id: number) => (id < firstHistory ? undefined : history.slice(id - firstHistory)),
    /** Forgets the history, as Gmail does after some days. */
    forgetHistory(): void {
      // The extra 1 makes even the latest id too old. After three changes, `firstHistory` becomes
      // 4: asking since 3 gives undefined, and the next change gets the id 5.
      firstHistory += history.length + 1
      history.length = 0
    },
  }
}

export type GmailMailbox = ReturnType<typeof gmailMailbox>

const PLACES = { INBOX: "inbox", SENT: "sent", DRAFT: "drafts", TRASH: "trash", SPAM: "spam", CHAT: "chats" }

/**
 * Labels without a place are passed over: INBOX with UNREAD gives just "inbox".
 */
function placesOf(labels: ReadonlySet<string>): string[] {
  return Object.entries(PLACES).flatMap(([label, place]) => (labels.has(label) ? [place] : []))
}

function payloadOf(mail: MailContent & { date: Date }, keep: (bytes: Buffer) => string): GmailPart {
  const values = {
    From: mail.from,
    To: mail.to,
    Cc: mail.cc,
    Subject: mail.subject,
    Date: mail.date.toUTCString(),
    "Message-ID": mail.messageId,
    References: mail.references,
  }
  // Drops missing and empty values alike, so a mail without Cc has no Cc header.
  const headers = Object.entries(values).flatMap(([name, value]) => (value ? [{ name, value }] : []))
  const texts = [textPart("text/plain", mail.text), textPart("text/html", mail.html)].flat()
  const pieces = (mail.attachments ?? []).map(({ name, type, content }): GmailPart => {
    return { mimeType: type, filename: name, body: { attachmentId: keep(content), size: content.length } }
  })
  const parts = [...texts, ...pieces]
  // A lone text becomes the root itself and brings its Content-Type header along. Text with HTML
  // gives "multipart/alternative" with two parts; once there is an attachment, texts and
  // attachments stand side by side in "multipart/mixed".
  return parts.length === 1 && pieces.length === 0
    ? { ...parts[0], headers: [...headers, ...(parts[0]!.headers ?? [])] }
    : {
        mimeType: pieces.length > 0 ? "multipart/mixed" : "multipart/alternative",
        filename: "",
        headers,
        parts,
      }
}

/**
 * Gives a list so that a missing text adds no part, while an empty one still adds a part of size
 * 0. The size counts bytes, not characters: "é" counts 2.
 */
function textPart(mimeType: string, text: string | undefined): GmailPart[] {
  if (text === undefined) return []
  const bytes = Buffer.from(text)
  return [
    {
      mimeType,
      filename: "",
      headers: [{ name: "Content-Type", value: `${mimeType}; charset="UTF-8"` }],
      body: { size: bytes.length, data: bytes.toString("base64url") },
    },
  ]
}
