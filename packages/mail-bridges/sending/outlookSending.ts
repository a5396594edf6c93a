/*
 * Binds the drafting and sending operations of one Outlook mailbox to a single Graph client. Three
 * of them pass straight on to another module, while the simple draft and its sending are carried
 * out here. Both of these are wrapped so that a lost answer is not reported as a plain failure,
 * and sending also looks the mail up in the mailbox before it gives up.
 */
import type { MailboxAccess, MailEnvironment, SimpleDraftRequest } from "../provider.ts"
import { graphApi, type GraphMessage, type GraphPage, graphPath, odata } from "../reading/graphApi.ts"
import type { ProviderApi } from "../reading/providerApi.ts"
import { brouillonOutlook, envoyerOutlook, verifierOutlook } from "./outlookCourrier.ts"
import { fileAttachment } from "./outlookPieces.ts"
import { graphRecipient } from "./recipients.ts"
import type { BridgeSendRequest } from "./sendRequest.ts"
import { createInDoubt, draftSummary, namedPieces, sendAndFind } from "./simpleSending.ts"

/** What can be drafted and sent from one Outlook mailbox. The two last operations use Graph's ordinary identifiers. */
export function outlookSending(environment: MailEnvironment, access: MailboxAccess) {
  const graph = graphApi(environment, access)
  return {
    brouillonCourrier: (request: BridgeSendRequest) => brouillonOutlook(graph, request),
    envoyerCourrier: (brouillon: string) => envoyerOutlook(graph, brouillon),
    verifierCourrier: (brouillon: string) => verifierOutlook(graph, brouillon),
    createDraft: (request: SimpleDraftRequest) => createInDoubt(() => createDraft(graph, request)),
    sendDraft: (draftId: string) => sendDraft(graph, draftId),
  }
}

function createDraft(graph: ProviderApi, request: SimpleDraftRequest) {
  const { to, cc, subject, body, conversationId, attachments = [] } = request
  // All requests of the draft go through the `ask` received here, so creation and attachments
  // count as one operation under one name.
  return graph.within("createDraft", async (ask) => {
    const { id: draftId = "" } = await ask<GraphMessage>({
      method: "POST",
      path: "/me/messages",
      body: {
        subject,
        body: { contentType: "text", content: body },
        ...(to && { toRecipients: [graphRecipient({ address: to })] }),
        ...(cc && { ccRecipients: [graphRecipient({ address: cc })] }),
        conversationId,
      },
    })
    const attached: string[] = []
    const failed: string[] = []
    // One at a time, and a failed attachment doesn't fail the draft: its name goes into the
    // summary instead. With two files of which the first is refused, `failed` holds the first and
    // `attached` the second.
    for (const { filename, mimeType, base64 } of attachments) {
      const path = graphPath`/me/messages/${draftId}/attachments`
      await ask({ method: "POST", path, body: fileAttachment(filename, mimeType, base64) }).then(
        () => attached.push(filename),
        () => failed.push(filename),
      )
    }
    const message =
      draftSummary("Outlook", request) +
      namedPieces("Pieces jointes", attached) +
      namedPieces("NON jointes (echec)", failed)
    return { draftId, message }
  })
}

/**
 * Reads the mail's internet identifier, sends, then searches by that identifier if the outcome is
 * unknown. A failure of the first read is thrown as it is, since nothing has been sent yet.
 */
async function sendDraft(graph: ProviderApi, draftId: string) {
  const sent = { success: true, message: "Email envoye depuis Outlook." }
  // Sending changes an ordinary identifier: what names the mail must be known before.
  const { internetMessageId } = await graph.ask<GraphMessage>("sendDraft", {
    path: graphPath`/me/messages/${draftId}`,
    query: { $select: "internetMessageId" },
  })
  return sendAndFind(
    async () => {
      await graph.ask("sendDraft", {
        method: "POST",
        path: graphPath`/me/messages/${draftId}/send`,
        body: {},
      })
      // The same result serves both ways out, so the caller can't tell a confirmed sending from
      // one found afterwards.
      return sent
    },
    async () => (internetMessageId && (await isSent(graph, internetMessageId)) ? sent : undefined),
  )
}

/**
 * The search covers all messages, drafts included, so finding the identifier proves nothing by
 * itself: one match must state that it is no draft. A missing `isDraft` doesn't count as sent.
 */
async function isSent(graph: ProviderApi, internetMessageId: string): Promise<boolean> {
  const { value: messages = [] } = await graph.ask<GraphPage<GraphMessage>>("sendDraft", {
    path: "/me/messages",
    query: { $filter: `internetMessageId eq ${odata(internetMessageId)}`, $select: "isDraft" },
  })
  return messages.some(({ isDraft }) => isDraft === false)
}
