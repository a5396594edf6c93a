import { type GraphMessage, graphPath, type GraphRecipient, immutable } from "../reading/graphApi.ts"
import { hasStatus, type ProviderApi, type ProviderRequest } from "../reading/providerApi.ts"
import { attachPiece } from "./outlookPieces.ts"
import { graphRecipient, readRecipients } from "./recipients.ts"
import type { CourrierDraft, SendCheckResult } from "./sendCheck.ts"
import type { BridgeSendRequest } from "./sendRequest.ts"

interface Addressees {
  readonly toRecipients: readonly GraphRecipient[]
  readonly ccRecipients: readonly GraphRecipient[]
}

const ANSWER_ACTIONS = {
  REPONSE: "createReply",
  REPONSE_TOUS: "createReplyAll",
  TRANSFERT: "createForward",
} as const

/** A draft whose answer is lost has no identifier to be sent by: it stays among the drafts, and a new one may be made. */
export async function brouillonOutlook(
  graph: ProviderApi,
  request: BridgeSendRequest,
): Promise<CourrierDraft> {
  const addressees: Addressees = {
    toRecipients: readRecipients(request.a).map(graphRecipient),
    ccRecipients: readRecipients(request.cc).map(graphRecipient),
  }
  const draft = await graph.ask<GraphMessage>("brouillon", immutable(draftCreation(request, addressees)))
  const { id, webLink, conversationId } = draft
  if (typeof id !== "string" || !id) throw new Error("Outlook : brouillon créé sans identifiant")
  if (!isAddressedTo(draft, addressees)) {
    await graph.ask(
      "brouillon",
      immutable({ method: "PATCH", path: graphPath`/me/messages/${id}`, body: addressees }),
    )
  }
  for (const piece of request.pieces) await attachPiece(graph, id, piece)
  return {
    brouillon: id,
    ...(typeof webLink === "string" && { lien: webLink }),
    ...(typeof conversationId === "string" && { filExterne: conversationId }),
  }
}

/** Answering or forwarding, the provider writes the subject and includes the message itself. */
function draftCreation(request: BridgeSendRequest, addressees: Addressees): ProviderRequest {
  const { mode, origine = "", objet, corps } = request
  if (mode === "NOUVEAU") {
    const body = { subject: objet, body: { contentType: "text", content: corps }, ...addressees }
    return { method: "POST", path: "/me/messages", body }
  }
  return {
    method: "POST",
    path: graphPath`/me/messages/${origine}/${ANSWER_ACTIONS[mode]}`,
    body: { comment: corps, message: addressees },
  }
}

/**
 * An answer's draft begins with the people of the message answered: one whom the user took off the list must not receive it.
 * A request that names nobody leaves them as they are.
 */
function isAddressedTo(draft: GraphMessage, { toRecipients, ccRecipients }: Addressees): boolean {
  const addresses = (recipients: readonly GraphRecipient[] = []) =>
    recipients
      .map(({ emailAddress }) => emailAddress?.address?.toLowerCase())
      .toSorted()
      .join()
  return (
    toRecipients.length + ccRecipients.length === 0 ||
    (addresses(draft.toRecipients) === addresses(toRecipients) &&
      addresses(draft.ccRecipients) === addresses(ccRecipients))
  )
}

/** Sends the draft, once: its identifier outlives the sending, and asking again must not send again. */
export async function envoyerOutlook(graph: ProviderApi, brouillon: string) {
  const earlier = await verifierOutlook(graph, brouillon)
  if (earlier.etat !== "ENVOYE") {
    await graph.ask(
      "envoyer",
      immutable({ method: "POST", path: graphPath`/me/messages/${brouillon}/send`, body: {} }),
    )
  }
  return { messageId: brouillon }
}

export async function verifierOutlook(graph: ProviderApi, brouillon: string): Promise<SendCheckResult> {
  const request = immutable({
    path: graphPath`/me/messages/${brouillon}`,
    query: { $select: "id,isDraft,parentFolderId,internetMessageId,conversationId" },
  })
  try {
    const { isDraft, conversationId, internetMessageId } = await graph.ask<GraphMessage>("verifier", request)
    if (isDraft) return { etat: "BROUILLON" }
    return {
      etat: "ENVOYE",
      messageId: brouillon,
      ...(typeof conversationId === "string" && { filExterne: conversationId }),
      ...(typeof internetMessageId === "string" && { internetId: internetMessageId }),
    }
  } catch (error) {
    if (hasStatus(error, 404)) return { etat: "INTROUVABLE" }
    throw error
  }
}
