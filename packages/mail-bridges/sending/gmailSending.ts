/*
 * Gathers the operations of one Gmail mailbox over a single API client. Three pass straight to the
 * functions that follow a mail by its attempt. The other two serve simple drafts, which carry no
 * attempt: their message is built here, and a sending in doubt is settled by the Message-ID read
 * from the draft beforehand.
 */
import type { DraftAttachment, MailboxAccess, MailEnvironment, SimpleDraftRequest } from "../provider.ts"
import { getHeader, GMAIL_MAILBOX, gmailApi, type GmailMessage } from "../reading/gmailApi.ts"
import type { ProviderApi } from "../reading/providerApi.ts"
import { brouillonGmail, draftSending, envoyerGmail, findMessage, verifierGmail } from "./gmailCourrier.ts"
import { attachmentPart, encodeEnteteRfc2047, mimeMessage, newBoundary, rawMessage } from "./mimeMessage.ts"
import type { BridgeSendRequest } from "./sendRequest.ts"
import { createInDoubt, draftSummary, namedPieces, sendAndFind } from "./simpleSending.ts"

/** What can be drafted and sent from one Gmail mailbox. */
export function gmailSending(environment: MailEnvironment, access: MailboxAccess) {
  const gmail = gmailApi(environment, access)
  return {
    brouillonCourrier: (request: BridgeSendRequest) => brouillonGmail(gmail, request),
    envoyerCourrier: (brouillon: string) => envoyerGmail(gmail, brouillon),
    verifierCourrier: (tentative: string) => verifierGmail(gmail, tentative),
    createDraft: (request: SimpleDraftRequest) => createInDoubt(() => createDraft(gmail, request)),
    sendDraft: (draftId: string) => sendDraft(gmail, draftId),
  }
}

async function createDraft(gmail: ProviderApi, request: SimpleDraftRequest) {
  const { threadId, attachments = [] } = request
  // An answer without an identifier does not fail here: draftId is then empty.
  const { id: draftId = "" } = await gmail.ask<{ id?: string }>("createDraft", {
    method: "POST",
    path: `${GMAIL_MAILBOX}/drafts`,
    body: { message: { raw: rawMessage(simpleMessage(request)), threadId } },
  })
  const names = attachments.map(({ filename }) => filename)
  return { draftId, message: draftSummary("Gmail", request) + namedPieces("Pieces jointes", names) }
}

function simpleMessage({ to, cc, subject, body, attachments = [] }: SimpleDraftRequest): Buffer[] {
  // To and Cc are left out when empty, and otherwise written as received, without the parsing of
  // recipients that mimeCourrier does.
  const headers = [
    ...(to ? [`To: ${onOneLine(to)}`] : []),
    ...(cc ? [`Cc: ${onOneLine(cc)}`] : []),
    `Subject: ${encodeEnteteRfc2047(onOneLine(subject))}`,
    "MIME-Version: 1.0",
  ]
  // The text stays plain UTF-8 rather than base64, so as one part among others it is declared
  // 8bit.
  const textHeaders = [
    "Content-Type: text/plain; charset=utf-8",
    ...(attachments.length > 0 ? ["Content-Transfer-Encoding: 8bit"] : []),
  ]
  return mimeMessage(
    headers,
    { headers: textHeaders, content: Buffer.from(body) },
    attachments.map(simplePart),
    newBoundary(),
  )
}

function simplePart({ filename, mimeType, base64 }: DraftAttachment) {
  // The name is put between double quotes later, where only backslashes are escaped: a quote left
  // in it would end it early.
  return attachmentPart(onOneLine(filename).replaceAll('"', ""), onOneLine(mimeType), base64)
}

/** These texts go into a header as they are, and bring no line of their own. */
function onOneLine(text: string): string {
  // Each character is replaced on its own, so "\r\n" becomes two spaces.
  return text.replace(/[\r\n]/g, " ")
}

async function sendDraft(gmail: ProviderApi, draftId: string) {
  // Once sent, a draft is no more: what names the mail must be known before.
  const draft = await gmail.ask<{ message?: GmailMessage }>("sendDraft", {
    path: `${GMAIL_MAILBOX}/drafts/${encodeURIComponent(draftId)}`,
    query: { format: "metadata" },
  })
  const internetId = getHeader(draft.message?.payload?.headers, "Message-ID")
  // The first function sends, the second looks for the mail under its Message-ID. Only a message
  // labelled as sent counts: a remaining draft, or a draft without Message-ID, gives undefined.
  return sendAndFind(
    async () => sentMail((await gmail.ask<GmailMessage>("sendDraft", draftSending(draftId))).id),
    async () => {
      const found = internetId ? await findMessage(gmail, internetId) : undefined
      return found?.etat === "ENVOYE" ? sentMail(found.messageId) : undefined
    },
  )
}

function sentMail(messageId: string | undefined) {
  // Success does not depend on the identifier, which is left out when Gmail gives none.
  return { success: true, ...(messageId && { messageId }) }
}
