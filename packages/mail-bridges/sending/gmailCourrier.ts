/*
 * Makes, sends and looks up a mail through the Gmail API, recognising it throughout by the
 * Message-ID derived from its attempt. A draft is created only after a search for that Message-ID,
 * so a lost answer can be followed by the same request. Sending takes the draft identifier
 * returned by the creation, while checking needs only the attempt. Large messages leave by the
 * upload path, under a time limit that grows with their size.
 */
import { getHeader, GMAIL_MAILBOX, type GmailMessage } from "../reading/gmailApi.ts"
import { byteLength, type ProviderApi, type ProviderRequest, StreamedBody } from "../reading/providerApi.ts"
import { messageIdDeTentative, mimeCourrier } from "./courrierMessage.ts"
import { lines, newBoundary, rawMessage } from "./mimeMessage.ts"
import type { CourrierDraft, SendCheckResult } from "./sendCheck.ts"
import type { BridgeSendRequest } from "./sendRequest.ts"

interface GmailDraft {
  readonly id?: string
  readonly message?: GmailMessage
}

const WEB_MAIL = "https://mail.google.com"
/**
 * Counted on the message before encoding: inside JSON, base64url would turn 4,000,000 bytes into
 * some 5,333,000 characters.
 */
const SEUIL_TELEVERSEMENT_OCTETS = 4_000_000
const SEND_LIMIT = 120_000
const MESSAGES_CHECKED = 5

/** Makes the attempt's draft, once: asked again after a lost answer, it answers the draft already there. */
export async function brouillonGmail(gmail: ProviderApi, request: BridgeSendRequest): Promise<CourrierDraft> {
  const messageId = messageIdDeTentative(request.tentative)
  const earlier = await findMessage(gmail, messageId)
  if (earlier.etat === "ENVOYE") throw new Error("Gmail : ce courrier est déjà parti")
  // The search gives messages, but sending needs the identifier of the draft, hence a second
  // search among the drafts. If the draft has gone in between, a new one is made.
  const existing = earlier.etat === "BROUILLON" ? await findDraft(gmail, messageId) : undefined
  return courrierDraft(existing ?? (await createDraft(gmail, request)))
}

async function createDraft(gmail: ProviderApi, request: BridgeSendRequest): Promise<GmailDraft> {
  // Read before anything is created, so an origin that cannot be read leaves no draft behind.
  const { threadId, ...answered } = await readOrigin(gmail, request)
  const message = mimeCourrier(request, { frontiere: newBoundary(), ...answered })
  const size = byteLength(message)
  if (size > SEUIL_TELEVERSEMENT_OCTETS) {
    // Outside a thread threadId is undefined, and JSON leaves it out.
    const upload = draftUpload(message, { message: { threadId } })
    return gmail.within("brouillon", (ask) => ask<GmailDraft>(upload), delaiDeTeleversement(size))
  }
  return gmail.ask("brouillon", {
    method: "POST",
    path: `${GMAIL_MAILBOX}/drafts`,
    body: { message: { raw: rawMessage(message), threadId } },
  })
}

/** A forward starts a thread of its own, and so does a new mail. */
async function readOrigin(gmail: ProviderApi, { mode, origine, filExterne }: BridgeSendRequest) {
  if (!origine || mode === "NOUVEAU" || mode === "TRANSFERT") return {}
  const { threadId, payload } = await gmail.ask<GmailMessage>("origine", {
    path: `${GMAIL_MAILBOX}/messages/${encodeURIComponent(origine)}`,
    query: { format: "metadata", metadataHeaders: ["Message-ID", "References"] },
  })
  // An empty threadId also falls back on the thread named in the request.
  return {
    threadId: threadId || filExterne,
    enReponseA: getHeader(payload?.headers, "Message-ID"),
    references: getHeader(payload?.headers, "References"),
  }
}

function delaiDeTeleversement(bytes: number): number {
  // Milliseconds: 15 seconds, plus one for each 100,000 bytes begun. A message of 4,750,000 bytes
  // gets 15 + 48 = 63 seconds.
  return 15_000 + 1_000 * Math.ceil(bytes / 100_000)
}

function draftUpload(message: readonly Buffer[], draft: object): ProviderRequest {
  const boundary = newBoundary()
  // The empty texts are line breaks: the first one ends the part before, the last two close the
  // part's headers with a blank line. The message's buffers go in as they are, without base64 or a
  // joined copy.
  const body = new StreamedBody(`multipart/related; boundary="${boundary}"`, [
    lines(`--${boundary}`, "Content-Type: application/json; charset=utf-8", "", JSON.stringify(draft)),
    lines("", `--${boundary}`, "Content-Type: message/rfc822", "", ""),
    ...message,
    lines("", `--${boundary}--`),
  ])
  return { method: "POST", path: `/upload${GMAIL_MAILBOX}/drafts`, query: { uploadType: "multipart" }, body }
}

async function findDraft(gmail: ProviderApi, messageId: string): Promise<GmailDraft | undefined> {
  const { drafts = [] } = await gmail.ask<{ drafts?: GmailDraft[] }>("verifier", {
    path: `${GMAIL_MAILBOX}/drafts`,
    query: { q: `rfc822msgid:${messageId}`, maxResults: 1 },
  })
  return drafts[0]
}

function courrierDraft({ id, message }: GmailDraft): CourrierDraft {
  // Without its identifier a draft could never be sent. A missing thread only costs the link.
  if (!id) throw new Error("Gmail : brouillon créé sans identifiant")
  const thread = message?.threadId
  if (!thread) return { brouillon: id }
  return {
    brouillon: id,
    filExterne: thread,
    lien: `${WEB_MAIL}/mail/u/0/#all/${encodeURIComponent(thread)}`,
  }
}

export async function envoyerGmail(gmail: ProviderApi, brouillon: string) {
  // No check comes first: sending uses up the draft, and Gmail refuses a second sending with 404.
  const sent = await gmail.within("envoyer", (ask) => ask<GmailMessage>(draftSending(brouillon)), SEND_LIMIT)
  if (!sent.id) throw new Error("Gmail : envoi sans identifiant de message")
  return { messageId: sent.id, ...(sent.threadId && { filExterne: sent.threadId }) }
}

export function draftSending(draftId: string): ProviderRequest {
  return { method: "POST", path: `${GMAIL_MAILBOX}/drafts/send`, body: { id: draftId } }
}

export function verifierGmail(gmail: ProviderApi, tentative: string): Promise<SendCheckResult> {
  return findMessage(gmail, messageIdDeTentative(tentative))
}

/** What the mailbox holds under this Message-ID, spam and trash included: a mail thrown away has been sent all the same. */
export async function findMessage(gmail: ProviderApi, internetId: string): Promise<SendCheckResult> {
  const { messages = [] } = await gmail.ask<{ messages?: GmailMessage[] }>("verifier", {
    path: `${GMAIL_MAILBOX}/messages`,
    query: { q: `rfc822msgid:${internetId}`, includeSpamTrash: true, maxResults: MESSAGES_CHECKED },
  })
  // A draft is only noted, because a later message may be the sent one, and sent wins over draft.
  // Messages with neither label count for nothing.
  let hasDraft = false
  for (const { id } of messages) {
    if (!id) continue
    // The search gives identifiers without labels, so each message is read in turn until a sent
    // one is found.
    const { labelIds = [], threadId } = await gmail.ask<GmailMessage>("verifier", {
      path: `${GMAIL_MAILBOX}/messages/${encodeURIComponent(id)}`,
      query: { format: "minimal" },
    })
    if (labelIds.includes("DRAFT")) hasDraft = true
    else if (labelIds.includes("SENT")) {
      return { etat: "ENVOYE", messageId: id, ...(threadId && { filExterne: threadId }), internetId }
    }
  }
  return { etat: hasDraft ? "BROUILLON" : "INTROUVABLE" }
}
