/*
 * Keeps folders, messages and a log of changes in memory, and hands out functions that alter them
 * together. Whatever adds, moves, marks or removes a message also appends to the log, and
 * `folderChanges` reads a slice of that log to tell what happened in one folder. The log only
 * grows, so a count of its entries taken earlier stays a valid position in it.
 */
import type { MailContent } from "./mailContent.ts"
import type { SearchableMail } from "./mailSearch.ts"

export interface StoredFolder {
  id: string
  name: string
  parent?: string
  wellKnown?: string
}

export interface StoredOutlook extends SearchableMail {
  number: number
  folder: string
  conversationId: string
  isRead: boolean
  isDraft: boolean
  pieces: StoredPiece[]
}

export interface StoredPiece {
  id: string
  name: string
  contentType: string
  bytes: Buffer
}

const WELL_KNOWN = {
  inbox: "Boîte de réception",
  sentitems: "Éléments envoyés",
  drafts: "Brouillons",
  archive: "Archive",
  deleteditems: "Éléments supprimés",
  junkemail: "Courrier indésirable",
  outbox: "Boîte d’envoi",
}

/** An Outlook mailbox in memory, with what changed in each folder. */
export function outlookMailbox(address: string, now: () => number) {
  const folders = new Map<string, StoredFolder>()
  const messages = new Map<number, StoredOutlook>()
  const changes: { folder: string; number: number; removed: boolean }[] = []
  /** The mails that left, as they left. */
  const sent: StoredOutlook[] = []
  // Folders, messages and pieces draw from this one counter. The seven well-known folders take 1
  // to 7 on creation, so a mailbox that receives a mail first gives it number 8.
  let lastNumber = 0
  const nextNumber = () => ++lastNumber

  /** Identifiers hold what a path or a filter may not, as Graph's do. */
  function addFolder(
    name: string,
    { parent, wellKnown }: Omit<StoredFolder, "id" | "name"> = {},
  ): StoredFolder {
    const folder = { id: `AQMkAD/dossier+${nextNumber()}=`, name, parent, wellKnown }
    folders.set(folder.id, folder)
    return folder
  }
  for (const [wellKnown, name] of Object.entries(WELL_KNOWN)) addFolder(name, { wellKnown })

  function folderOf(idOrName: string): StoredFolder | undefined {
    // Takes an identifier or a well-known name such as `inbox`. The displayed name is not looked
    // at.
    return folders.get(idOrName) ?? [...folders.values()].find(({ wellKnown }) => wellKnown === idOrName)
  }

  const noteChange = ({ folder, number }: StoredOutlook, removed = false) =>
    void changes.push({ folder, number, removed })

  /** Puts a mail in the mailbox; by default a new one, unread in the inbox. */
  function receive(
    content: MailContent,
    given: { folder?: string; conversationId?: string; isRead?: boolean; isDraft?: boolean } = {},
  ): StoredOutlook {
    const number = nextNumber()
    // The order of the fields matters: `content` may replace the sender and the message identifier
    // set above it, but not the number, folder and flags set below it.
    const message: StoredOutlook = {
      from: address,
      messageId: `<${number}@outlook.stand-in.test>`,
      ...content,
      date: content.date ?? new Date(now()),
      number,
      folder: folderOf(given.folder ?? "inbox")!.id,
      conversationId: given.conversationId ?? `conversation'${number}`,
      isRead: given.isRead ?? false,
      isDraft: given.isDraft ?? false,
      pieces: [],
      places: [],
    }
    for (const { name, type, content: bytes } of content.attachments ?? [])
      addPiece(message, name, type, bytes)
    messages.set(number, message)
    noteChange(message)
    return message
  }

  function addPiece(message: StoredOutlook, name: string, contentType: string, bytes: Buffer): StoredPiece {
    const piece = { id: `piece/${nextNumber()}=`, name, contentType, bytes }
    message.pieces.push(piece)
    return piece
  }

  function move(message: StoredOutlook, folder: string): void {
    // The departure is noted while `folder` still names the old place. A move from inbox to
    // archive thus logs the inbox with `removed` true, then the archive with `removed` false.
    noteChange(message, true)
    message.folder = folderOf(folder)!.id
    noteChange(message)
  }

  return {
    address,
    folders,
    messages,
    sent,
    addFolder,
    folderOf,
    receive,
    addPiece,
    move,
    mark(message: StoredOutlook, isRead: boolean): void {
      message.isRead = isRead
      noteChange(message)
    },
    remove(message: StoredOutlook): void {
      messages.delete(message.number)
      noteChange(message, true)
    },
    send(message: StoredOutlook): void {
      // Sends whatever it is given, a mail already sent too: the application must not ask twice.
      sent.push({ ...message, pieces: [...message.pieces] })
      // These changes come after the copy, so the entry in `sent` keeps the date, folder and draft
      // flag from before sending.
      message.isDraft = false
      message.date = new Date(now())
      move(message, "sentitems")
    },
    changeCount: () => changes.length,
    /** The last change of each message of the folder, between two counts of changes. */
    folderChanges(folder: string, from: number, until: number) {
      const last = new Map<number, boolean>()
      for (const change of changes.slice(from, until)) {
        // A later change replaces the value of an earlier one. If 8 arrives, 9 arrives and 8
        // leaves, the result is 8 removed and 9 present.
        if (change.folder === folder) last.set(change.number, change.removed)
      }
      return [...last].map(([number, removed]) => ({ number, removed }))
    },
  }
}

export type OutlookMailbox = ReturnType<typeof outlookMailbox>
