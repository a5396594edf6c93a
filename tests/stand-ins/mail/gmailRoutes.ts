/*
 * Translates HTTP requests into calls on the mailbox and its results into JSON shaped like
 * Gmail's. The routes keep no mail themselves; their one piece of state is the generation of the
 * page tokens. Message and history lists are cut by `page`, single messages are shaped by
 * `messageAs`, and refusals take the form that `failure` gives. Drafts arrive either as base64url
 * in JSON or as a multipart upload, and both ways end in `createDraft`.
 */
import { type Context, Hono } from "hono"
import type { GmailMessage, GmailPart } from "#mail-bridges/reading/gmailApi.ts"
import type { ProviderContext } from "./faults.ts"
import type { GmailMailbox, StoredGmail } from "./gmailMailbox.ts"

/** The Gmail API of one mailbox, as much of it as the application calls. */
export function gmailRoutes(mailbox: GmailMailbox) {
  const app = new Hono<ProviderContext>()
  const state = { pageGeneration: 0 }
  const notFound = (context: Context) => failure(context, 404, "Requested entity was not found.")

  /** One page of a list, and the token of the next one. Tokens die when the stand-in is told so. */
  function page<Entry>(
    context: Context,
    entries: readonly Entry[],
  ): { entries: Entry[]; nextPageToken?: string } {
    // A token is the generation and the index to start from. With five entries and `maxResults=2`,
    // the first page gives "0.2", the second "0.4", and the third gives none, as its end, 6, is
    // past the list.
    const size = Number(context.req.query("maxResults") ?? 100)
    const [generation, start] = (context.req.query("pageToken") ?? `${state.pageGeneration}.0`)
      .split(".")
      .map(Number)
    // A request without a token takes the current generation, so a first page is not refused here.
    // After one `expirePages`, "0.2" no longer matches generation 1.
    if (generation !== state.pageGeneration) throw new RefusedPage()
    const end = start! + size
    return {
      entries: entries.slice(start, end),
      ...(end < entries.length && { nextPageToken: `${generation}.${end}` }),
    }
  }
  app.onError((error, context) => {
    if (error instanceof RefusedPage) return failure(context, 400, "Invalid pageToken")
    throw error
  })

  const user = "/gmail/v1/users/me"
  app.get(`${user}/profile`, (context) =>
    context.json({ emailAddress: mailbox.address, historyId: mailbox.historyId() }),
  )
  app.get(`${user}/labels`, (context) => {
    const system = ["INBOX", "SENT", "DRAFT", "TRASH", "SPAM", "UNREAD"].map((id) => ({ id, name: id }))
    const own = [...mailbox.userLabels].map(([id, name]) => ({ id, name }))
    return context.json({ labels: [...system, ...own] })
  })

  app.get(`${user}/messages`, (context) => {
    const withTrash = context.req.query("includeSpamTrash") === "true"
    const { entries, ...next } = page(context, mailbox.search(context.req.query("q") ?? "", withTrash))
    const messages = entries.map(({ id, threadId }) => ({ id, threadId }))
    // An empty result leaves `messages` out instead of sending an empty list, so a client must
    // cope with its absence.
    return context.json({ ...(messages.length > 0 && { messages }), ...next })
  })
  app.get(`${user}/messages/:id`, (context) => {
    const message = mailbox.messages.get(context.req.param("id"))
    if (!message) return notFound(context)
    return context.json(
      messageAs(context.req.query("format"), message, context.req.queries("metadataHeaders")),
    )
  })
  app.get(`${user}/messages/:id/attachments/:attachment`, (context) => {
    const content = mailbox.attachments.get(context.req.param("attachment"))
    if (!content) return notFound(context)
    return context.json({ size: content.length, data: content.toString("base64url") })
  })

  // Threads are not stored: one is the messages that share its id, in the order they were
  // received. When the last of them is removed, the thread is answered with 404.
  const thread = (id: string) => [...mailbox.messages.values()].filter(({ threadId }) => threadId === id)
  app.get(`${user}/threads/:id`, (context) => {
    const id = context.req.param("id")
    const messages = thread(id).map((message) => messageAs(context.req.query("format"), message))
    return messages.length > 0 ? context.json({ id, messages }) : notFound(context)
  })
  app.post(`${user}/threads/:id/modify`, async (context) => {
    const { addLabelIds = [], removeLabelIds = [] } = await context.req.json<Record<string, string[]>>()
    for (const { id } of thread(context.req.param("id")))
      mailbox.changeLabels(id, addLabelIds, removeLabelIds)
    return context.json({ id: context.req.param("id") })
  })

  app.get(`${user}/history`, (context) => {
    const records = mailbox.historySince(Number(context.req.query("startHistoryId")))
    // A starting id older than the history kept gives 404, which tells the client to read the
    // mailbox afresh. An id that is merely up to date gives an answer without `history`.
    if (!records) return notFound(context)
    const { entries, ...next } = page(context, records)
    return context.json({
      ...(entries.length > 0 && { history: entries }),
      ...next,
      historyId: mailbox.historyId(),
    })
  })

  // Without a format, gives only the ids and labels of the message. The draft must exist, so
  // callers check the id or have just created it.
  const draftAnswer = (id: string, format?: string) => {
    const message = mailbox.messages.get(mailbox.drafts.get(id)!.messageId)!
    return { id, message: format ? messageAs(format, message) : mailbox.summary(message) }
  }
  app.get(`${user}/drafts`, (context) => {
    // The search finds messages, not drafts, so their ids serve to pick the drafts. The order is
    // that in which the drafts were created, and there is no paging.
    const found = new Set(mailbox.search(context.req.query("q") ?? "", false).map(({ id }) => id))
    const drafts = [...mailbox.drafts].filter(([, { messageId }]) => found.has(messageId))
    return context.json({ drafts: drafts.map(([id]) => draftAnswer(id)) })
  })
  app.get(`${user}/drafts/:id`, (context) => {
    const id = context.req.param("id")
    if (!mailbox.drafts.has(id)) return notFound(context)
    return context.json(draftAnswer(id, context.req.query("format") ?? "full"))
  })
  app.post(`${user}/drafts`, async (context) => {
    const { message } = await context.req.json<{ message: { raw: string; threadId?: string } }>()
    const id = await mailbox.createDraft(Buffer.from(message.raw, "base64url"), message.threadId)
    return context.json(draftAnswer(id))
  })
  app.post(`/upload${user}/drafts`, async (context) => {
    const upload = readRelated(
      context.req.header("Content-Type") ?? "",
      Buffer.from(await context.req.arrayBuffer()),
    )
    if (!upload) return failure(context, 400, "Invalid multipart request")
    return context.json(draftAnswer(await mailbox.createDraft(upload.media, upload.draft.message?.threadId)))
  })
  app.post(`${user}/drafts/send`, async (context) => {
    const { id } = await context.req.json<{ id: string }>()
    const message = mailbox.messages.get(mailbox.drafts.get(id)?.messageId ?? "")
    // Checked before sending, because `sendDraft` removes the draft: one refused for lack of a
    // recipient stays and can be completed. An unknown id passes this check and gets 404 below.
    if (message && !message.to && !message.cc) return failure(context, 400, "Recipient address required")
    const sent = mailbox.sendDraft(id)
    return sent ? context.json(mailbox.summary(sent)) : notFound(context)
  })

  return {
    app,
    /** Every page token given so far is refused from now on. */
    expirePages: () => void (state.pageGeneration += 1),
  }
}

/**
 * Thrown by `page`, so that its callers need not handle a bad token; `onError` turns it into
 * status 400.
 */
class RefusedPage extends Error {}

function failure(context: Context, status: 400 | 404, message: string): Response {
  return context.json({ error: { code: status, message, errors: [{ message }] } }, status)
}

function messageAs(format: string | undefined, message: StoredGmail, wanted?: string[]): GmailMessage {
  const { id, threadId, labels, date, payload, text = "" } = message
  // Names are compared exactly, case included. The filter shows only in the "metadata" format, as
  // "full" gives the stored payload whole.
  const headers = payload.headers?.filter(({ name }) => !wanted || wanted.includes(name ?? ""))
  // Any other format, such as "minimal", finds nothing here, and JSON then leaves the payload out.
  const payloads: Record<string, GmailPart | undefined> = { metadata: { headers }, full: payload }
  return {
    id,
    threadId,
    ...(labels.size > 0 && { labelIds: [...labels] }),
    snippet: text.slice(0, 200),
    internalDate: String(date.getTime()),
    payload: payloads[format ?? "full"],
  }
}

/** The two parts of an upload: what is said of the draft, and its message. */
function readRelated(type: string, body: Buffer) {
  // Only a quoted boundary right after the type is accepted; any other header yields no parts, and
  // so status 400.
  const boundary = /^multipart\/related; boundary="([^"]+)"$/.exec(type)?.[1]
  const parts: Buffer[] = []
  if (boundary) {
    const mark = `--${boundary}`
    for (let start = body.indexOf(mark); start >= 0;) {
      // A part runs from behind the blank line that ends its headers (4 bytes) up to the line
      // break before the next mark. Skipping that break (2 bytes) puts `start` on the next mark.
      // At the closing mark no further one follows, and the loop ends.
      const end = body.indexOf(`\r\n${mark}`, start)
      if (end < 0) break
      parts.push(body.subarray(body.indexOf("\r\n\r\n", start) + 4, end))
      start = end + 2
    }
  }
  const [draft, media] = parts
  if (!draft || !media) return undefined
  return { draft: JSON.parse(draft.toString()) as { message?: { threadId?: string } }, media }
}
