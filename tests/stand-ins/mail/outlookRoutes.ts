/*
 * Answers HTTP requests in the shape of Microsoft Graph, reading and changing the mailbox it is
 * given. Most message routes go through `findMessage`, which turns the identifier in the path into
 * a stored message, and answer through `messageRecord`, which builds the outward form. Lists are
 * cut into pages by `pageOf`, while the delta route keeps its own position inside the token of its
 * links. Large attachments take a path of their own: a session is opened, chunks arrive in order,
 * and the piece joins the message with the last one.
 */
import { type Context, Hono } from "hono"
import type { GraphRecipient } from "#mail-bridges/reading/graphApi.ts"
import type { ProviderContext } from "./faults.ts"
import { mailSearch } from "./mailSearch.ts"
import type { OutlookMailbox, StoredFolder, StoredOutlook, StoredPiece } from "./outlookMailbox.ts"

/** Graph refuses a request whose attachment is larger. */
const INLINE_PIECE_MAX = 3 * 1024 * 1024

interface DraftFields {
  subject?: string
  body?: { content: string }
  toRecipients?: GraphRecipient[]
  ccRecipients?: GraphRecipient[]
  conversationId?: string
}

/** Microsoft Graph for one mailbox, as much of it as the application calls. `root` is its own address. */
export function outlookRoutes(mailbox: OutlookMailbox, root: () => string, now: () => number) {
  const app = new Hono<ProviderContext>()
  // Delta links carry the generation in which they were made, so raising this number is enough to
  // refuse all the earlier ones.
  const state = { linkGeneration: 0 }
  const uploads = new Map<
    string,
    { message: StoredOutlook; name: string; contentType: string; chunks: Buffer[] }
  >()

  const prefers = (context: Context, preference: string) =>
    (context.req.header("Prefer") ?? "").split(", ").includes(preference)
  const isImmutable = (context: Context) => prefers(context, 'IdType="ImmutableId"')

  /** An ordinary identifier changes with the folder; neither kind is known as the other. */
  function messageId(context: Context, { number, folder }: StoredOutlook): string {
    // Message 8 is `AAkALg/8+=` wherever it lies when the request prefers immutable identifiers.
    // Otherwise the hexadecimal form of its folder follows the plus sign, so a move gives it
    // another identifier.
    return isImmutable(context)
      ? `AAkALg/${number}+=`
      : `AAMkAD/${number}+${Buffer.from(folder).toString("hex")}=`
  }
  function findMessage(context: Context): StoredOutlook | undefined {
    const id = context.req.param("id")!
    // The number can be read from either kind of identifier, so finding the message is not enough.
    // The identifier is built again and compared: one from before a move, or one asked for under
    // the other preference, ends as not found. A malformed one gives NaN, which no message has as
    // its key.
    const message = mailbox.messages.get(Number(/^\w+\/(\d+)\+/.exec(id)?.[1]))
    return message && messageId(context, message) === id ? message : undefined
  }
  const notFound = (context: Context) =>
    failure(context, 404, "ErrorItemNotFound", "The specified object was not found.")

  function messageRecord(context: Context, message: StoredOutlook) {
    const { conversationId, subject = "", text, html, date, isRead, isDraft, folder, pieces } = message
    // A message without HTML is given as text whatever the request prefers; one with HTML is given
    // as text only on request.
    const asText = html === undefined || prefers(context, 'outlook.body-content-type="text"')
    return {
      id: messageId(context, message),
      conversationId,
      from: recipients(message.from)[0],
      toRecipients: recipients(message.to),
      ccRecipients: recipients(message.cc),
      subject,
      bodyPreview: (text ?? "").slice(0, 255),
      body: { contentType: asText ? "text" : "html", content: asText ? (text ?? "") : html },
      receivedDateTime: date.toISOString(),
      sentDateTime: date.toISOString(),
      hasAttachments: pieces.length > 0,
      isRead,
      isDraft,
      parentFolderId: folder,
      internetMessageId: message.messageId,
      webLink: `https://outlook.stand-in.test/?ItemID=${message.number}`,
    }
  }

  // An undefined parent selects the folders at the top, among them the well-known ones, which are
  // created without a parent.
  app.get("/me/mailFolders", (context) => folderPage(context, undefined))
  app.get("/me/mailFolders/:id", (context) => {
    const folder = mailbox.folderOf(context.req.param("id"))
    return folder ? context.json(selected(context, folderRecord(folder))) : notFound(context)
  })
  app.get("/me/mailFolders/:id/childFolders", (context) => folderPage(context, context.req.param("id")))

  const childrenOf = (id: string | undefined) =>
    [...mailbox.folders.values()].filter(({ parent }) => parent === id)
  function folderRecord({ id, name }: StoredFolder) {
    const totalItemCount = [...mailbox.messages.values()].filter(({ folder }) => folder === id).length
    return { id, displayName: name, childFolderCount: childrenOf(id).length, totalItemCount }
  }
  function folderPage(context: Context, parent: string | undefined) {
    return context.json(pageOf(context, childrenOf(parent).map(folderRecord), 10))
  }

  app.get("/me/mailFolders/:id/messages/delta", (context) => {
    const folder = mailbox.folders.get(context.req.param("id"))
    if (!folder) return notFound(context)
    // The page size comes from the `Prefer` header here, not from `$top`, and is 10 when the
    // header names none.
    const size = Number(/odata\.maxpagesize=(\d+)/.exec(context.req.header("Prefer") ?? "")?.[1] ?? 10)
    const token = context.req.query("$deltatoken")
    // The token holds five numbers: generation, first change, end of the changes, first entry of
    // the page and earliest date. Without a token all but the generation are 0, which means a
    // first reading from the start of the log.
    const [generation, from, until, start, since] = (token ?? `${state.linkGeneration}_0_0_0_0`)
      .split("_")
      .map(Number)
    if (generation !== state.linkGeneration)
      return failure(context, 410, "SyncStateNotFound", "Resync required.")
    // The end is fixed on the first page and carried by the links to the next ones. A change made
    // between two pages therefore does not shift the entries; it comes with the following round.
    const end = until || mailbox.changeCount()
    // The date in the token wins, then the one after `ge` in the filter. The fallback is 1 and not
    // 0, because `||` would take a 0 in the token for a missing date.
    const sinceDate =
      since || Date.parse(/ge (\S+)$/.exec(context.req.query("$filter") ?? "")?.[1] ?? "") || 1
    const entries = mailbox.folderChanges(folder.id, from!, end).flatMap(({ number, removed }): object[] => {
      const message = mailbox.messages.get(number)
      if (removed || !message) {
        // What was gone before the first reading is not worth a word.
        const id = messageId(context, message ?? ({ number, folder: folder.id } as StoredOutlook))
        // `from` stays 0 on all the pages of a first reading, so none of them reports a removal.
        return from === 0 ? [] : [{ id, "@removed": { reason: "deleted" } }]
      }
      // The date limit applies to messages still present; removals have been answered above,
      // whatever their date.
      if (message.date.getTime() < sinceDate) return []
      const { id, conversationId, isRead, receivedDateTime } = messageRecord(context, message)
      return [{ id, conversationId, isRead, receivedDateTime }]
    })
    const next = start! + size
    // With 25 changes giving 25 entries, pages of 10 and generation 0, the tokens begin with
    // `0_0_25_10`, then `0_0_25_20`. The third page reaches the end and its delta link begins with
    // `0_25_0_0`, so the next round starts at change 25.
    const link = (...numbers: number[]) =>
      `${root()}/me/mailFolders/${encodeURIComponent(folder.id)}/messages/delta?$deltatoken=${[generation, ...numbers, sinceDate].join("_")}`
    return context.json({
      value: entries.slice(start, next),
      ...(next < entries.length
        ? { "@odata.nextLink": link(from!, end, next) }
        : { "@odata.deltaLink": link(end, 0, 0) }),
    })
  })

  app.get("/me/messages", (context) => {
    const { $filter = "", $search, $orderby } = context.req.query()
    // The search must be one quoted string in which inner quotes are escaped. That is also what
    // lets `JSON.parse` below remove the outer quotes and the escapes, leaving the bare query for
    // `mailSearch`.
    if ($search && !/^"(?:[^"\\]|\\.)*"$/.test($search)) {
      return failure(context, 400, "BadRequest", "Syntax error: the search must stand between double quotes.")
    }
    // Sorting is accepted only if the filter begins with the sorted field: ordering by
    // `receivedDateTime` needs a filter that starts with `receivedDateTime`.
    if ($orderby && !$filter.startsWith($orderby.split(" ")[0]!)) {
      return failure(context, 400, "InefficientFilter", "The restriction or sort order is too complex.")
    }
    const isFound = $search ? mailSearch(JSON.parse($search), now()) : () => true
    // Inside a quoted value an apostrophe is written twice. The filter `conversationId eq
    // 'conversation''8'` is thus read whole, and `holds` turns the pair back into one before
    // comparing. The mailbox puts an apostrophe in the conversation identifiers it makes, so
    // callers have to escape them.
    const filters = [...$filter.matchAll(/(\w+) (eq|ge) (?:'((?:[^']|'')*)'|(\S+))/g)]
    const found = [...mailbox.messages.values()].filter((message) => {
      const record = messageRecord(context, message) as Record<string, unknown>
      // `ge` compares text. This works for the dates of a record because `toISOString` writes them
      // all in UTC with the same width, so their alphabetical order is their order in time.
      const holds = ([, name = "", operator, text, date = ""]: RegExpMatchArray) =>
        operator === "ge" ? String(record[name]) >= date : record[name] === text?.replaceAll("''", "'")
      return isFound(message) && filters.every(holds)
    })
    if ($orderby) found.sort((left, right) => left.date.getTime() - right.date.getTime())
    return context.json(
      pageOf(
        context,
        found.map((message) => messageRecord(context, message)),
        10,
      ),
    )
  })
  app.get("/me/messages/:id", (context) => {
    const message = findMessage(context)
    return message ? context.json(selected(context, messageRecord(context, message))) : notFound(context)
  })
  app.patch("/me/messages/:id", async (context) => {
    const message = findMessage(context)
    if (!message) return notFound(context)
    const { isRead, ...fields } = await context.req.json<DraftFields & { isRead?: boolean }>()
    if (isRead !== undefined) mailbox.mark(message, isRead)
    // `contentOf` leaves out the fields that the request did not give, so this assignment keeps
    // their stored values.
    Object.assign(message, contentOf(fields))
    return context.json(messageRecord(context, message))
  })
  app.post("/me/messages/:id/move", async (context) => {
    const message = findMessage(context)
    if (!message) return notFound(context)
    mailbox.move(message, (await context.req.json<{ destinationId: string }>()).destinationId)
    // The record is built after the move, so an ordinary identifier in the answer is already the
    // new one. The caller has to go on with it, as the old one no longer finds the message.
    return context.json(messageRecord(context, message), 201)
  })

  app.post("/me/messages", async (context) => {
    const fields = await context.req.json<DraftFields>()
    const { conversationId } = fields
    // When the request names no conversation, the mailbox starts a new one for the draft.
    const draft = mailbox.receive(contentOf(fields), {
      folder: "drafts",
      isDraft: true,
      isRead: true,
      conversationId,
    })
    return context.json(messageRecord(context, draft), 201)
  })
  // The three actions differ in the subject prefix and in the people they start with: the sender
  // for a reply, the sender and the copied people for a reply to all, nobody for a forward.
  // Forwarding `Hello` gives `TR: Hello`.
  for (const [action, prefix] of [
    ["createReply", "RE"],
    ["createReplyAll", "RE"],
    ["createForward", "TR"],
  ] as const) {
    app.post(`/me/messages/:id/${action}`, async (context) => {
      const origin = findMessage(context)
      if (!origin) return notFound(context)
      const { comment, message = {} } = await context.req.json<{ comment: string; message?: DraftFields }>()
      // Graph begins with the people of the message answered, and takes an empty list for none given.
      const given = Object.fromEntries(Object.entries(contentOf(message)).filter(([, value]) => value))
      // `given` is spread last, so a subject, text or recipients in the request replace those
      // drawn from the origin. The draft stays in the origin's conversation.
      const draft = mailbox.receive(
        {
          subject: `${prefix}: ${origin.subject}`,
          text: `${comment}\n\n${origin.text ?? ""}`,
          ...(action !== "createForward" && { to: origin.from }),
          ...(action === "createReplyAll" && { cc: origin.cc }),
          ...given,
        },
        { folder: "drafts", isDraft: true, isRead: true, conversationId: origin.conversationId },
      )
      return context.json(messageRecord(context, draft), 201)
    })
  }
  app.post("/me/messages/:id/send", (context) => {
    const message = findMessage(context)
    if (!message) return notFound(context)
    // An empty list of recipients is stored as an empty string, so it is refused here like a
    // missing one.
    if (!message.to && !message.cc) return failure(context, 400, "ErrorInvalidRecipients", "No recipient.")
    mailbox.send(message)
    return context.body(null, 202)
  })

  app.get("/me/messages/:id/attachments", (context) => {
    const message = findMessage(context)
    return message ? context.json(pageOf(context, message.pieces.map(pieceRecord), 100)) : notFound(context)
  })
  app.get("/me/messages/:id/attachments/:piece", (context) => {
    const piece = findMessage(context)?.pieces.find(({ id }) => id === context.req.param("piece"))
    return piece
      ? context.json({ ...pieceRecord(piece), contentBytes: piece.bytes.toString("base64") })
      : notFound(context)
  })
  app.post("/me/messages/:id/attachments", async (context) => {
    const message = findMessage(context)
    if (!message) return notFound(context)
    const { name, contentType, contentBytes } = await context.req.json<Record<string, string>>()
    const bytes = Buffer.from(contentBytes!, "base64")
    // The limit applies to the decoded bytes, not to the longer base64 text. Exactly 3,145,728
    // bytes still pass.
    if (bytes.length > INLINE_PIECE_MAX)
      return failure(context, 413, "RequestBodyTooLarge", "Request too large.")
    return context.json(pieceRecord(mailbox.addPiece(message, name!, contentType!, bytes)), 201)
  })
  app.post("/me/messages/:id/attachments/createUploadSession", async (context) => {
    const message = findMessage(context)
    if (!message) return notFound(context)
    const { AttachmentItem } = await context.req.json<{
      AttachmentItem: { name: string; contentType: string }
    }>()
    // Sessions are not deleted, so the size of the map plus one is a name not yet taken.
    const session = String(uploads.size + 1)
    uploads.set(session, { ...AttachmentItem, message, chunks: [] })
    return context.json({ uploadUrl: `${root()}/upload/${session}` }, 201)
  })
  app.put("/upload/:session", async (context) => {
    const { message, name, contentType, chunks } = uploads.get(context.req.param("session"))!
    const [, start, end, total] = /^bytes (\d+)-(\d+)\/(\d+)$/
      .exec(context.req.header("Content-Range")!)!
      .map(Number)
    const chunk = Buffer.from(await context.req.arrayBuffer())
    const received = Buffer.concat(chunks).length
    // A chunk must start where the received bytes end, have the length its range announces, and
    // come without an `Authorization` header. For ten bytes sent by halves, `bytes 0-4/10` is
    // answered with `5-` as the next range, then `bytes 5-9/10` must find five bytes received and
    // completes the piece.
    if (context.req.header("Authorization") || start !== received || chunk.length !== end! - start! + 1) {
      return failure(context, 400, "InvalidRange", "Invalid upload request.")
    }
    chunks.push(chunk)
    if (end! + 1 < total!) return context.json({ nextExpectedRanges: [`${end! + 1}-`] }, 200)
    // The message gets its piece only now, so an unfinished upload does not show among its
    // attachments.
    mailbox.addPiece(message, name, contentType, Buffer.concat(chunks))
    return context.body(null, 201)
  })

  function pageOf<Entry extends object>(context: Context, entries: readonly Entry[], defaultSize: number) {
    const { $top = defaultSize, $skip = 0 } = context.req.query()
    const end = Number($skip) + Number($top)
    const next = new URL(context.req.url)
    // The other parameters of the request stay in the link, so the next page keeps the same
    // filter, selection and size.
    next.searchParams.set("$skip", String(end))
    return {
      value: entries.slice(Number($skip), end).map((entry) => selected(context, entry)),
      ...(end < entries.length && { "@odata.nextLink": root() + next.href.slice(next.href.indexOf("/me/")) }),
    }
  }

  return {
    app,
    /** Every link given so far is refused from now on. */
    expireLinks: () => void (state.linkGeneration += 1),
  }
}

/** As Graph does, only the fields asked for, and what names the type. */
function selected(context: Context, record: object): object {
  const names = context.req.query("$select")?.split(",")
  return names
    ? Object.fromEntries(
        Object.entries(record).filter(([name]) => names.includes(name) || name.startsWith("@")),
      )
    : record
}

function failure(context: Context, status: 400 | 404 | 410 | 413, code: string, message: string): Response {
  return context.json({ error: { code, message } }, status)
}

function pieceRecord({ id, name, contentType, bytes }: StoredPiece) {
  return { "@odata.type": "#microsoft.graph.fileAttachment", id, name, contentType, size: bytes.length }
}

/**
 * A missing field is left out rather than set to undefined, which would erase the stored value
 * when the result is assigned or spread. An empty list of recipients does count as given and
 * becomes an empty string.
 */
function contentOf({ subject, body, toRecipients, ccRecipients }: DraftFields) {
  return {
    ...(subject !== undefined && { subject }),
    ...(body && { text: body.content }),
    ...(toRecipients && { to: addressesOf(toRecipients) }),
    ...(ccRecipients && { cc: addressesOf(ccRecipients) }),
  }
}

const addressesOf = (people: readonly GraphRecipient[]) =>
  people.map(({ emailAddress }) => emailAddress?.address).join(", ")

/**
 * Undoes `addressesOf`: the same comma and space that joined the people separate them here, and a
 * missing or empty list gives no recipient.
 */
function recipients(addresses = ""): GraphRecipient[] {
  return addresses
    .split(", ")
    .filter(Boolean)
    .map((text) => {
      // `Ann <ann>` gives the name `Ann` and the address `ann`. Text without angle brackets does
      // not match, so it serves as the address and also as the name.
      const [, name, address = text] = /^(.*?) ?<(.*)>$/.exec(text) ?? []
      return { emailAddress: { name: name || address, address } }
    })
}
