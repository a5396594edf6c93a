/*
 * Posts the conversation's id, title and locally known project to the backend, then corrects the
 * local record when the answer names another project. Refusals and an expired session reject;
 * other failures are swallowed, so a resolved promise does not prove that the backend knows the
 * conversation.
 */
import { authFetch } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"
import { SessionExpiredError } from "#interface/foundation/access/sessionExpiry.ts"
import { ConversationRefuseeError } from "#interface/foundation/conversations/conversationRefuseeError.ts"
import { projectOfConversation } from "#interface/foundation/conversations/localConversations.ts"
import { parseJsonObject } from "../stream/plainRecords.ts"
import { changeLocalConversation } from "../history/changeLocalConversation.ts"

const NO_PROJECT =
  "Créez d’abord un projet pour démarrer une discussion — section Projets, dans la barre de gauche."

/** Makes sure that the backend knows the conversation; it may know its project better than this page. */
export async function ensureBackendConversation(conversationId: string, title: string): Promise<void> {
  try {
    const response = await authFetch(`${backendBaseUrl}/api/moex/conversations/ensure`, {
      method: "POST",
      headers: { "content-type": "text/plain" },
      body: JSON.stringify({ conversationId, title, projectId: projectOfConversation(conversationId) }),
    })
    // Read before the status is checked, because the body of a refusal holds the reason to show.
    const answer = parseJsonObject(await response.text())
    if (!response.ok) throw new ConversationRefuseeError(refusalText(response.status, answer))
    const projectId = answer?.projectId
    // Nothing is written when both sides agree. Spreading `extra` keeps the record's other
    // settings, such as the execution mode.
    if (typeof projectId === "string" && projectId !== projectOfConversation(conversationId))
      changeLocalConversation(conversationId, ({ extra }) => ({
        extra: { ...extra, orvelProjectId: projectId },
      }))
  } catch (error) {
    if (error instanceof SessionExpiredError || error instanceof ConversationRefuseeError) throw error
    // The message itself will tell whether the backend can be reached.
  }
}

function refusalText(status: number, answer: Record<string, unknown> | undefined): string {
  // Tested first, or the bare code could be shown as the reason.
  if (answer?.error === "NO_PROJECT") return NO_PROJECT
  // `details` wins over `error`, and empty or non-text values are passed over. With status 500, an
  // empty `details` and `error` "Panne" give "Panne"; without either, or without a readable body,
  // the sentence ending in "(erreur 500)" is used.
  return (
    [answer?.details, answer?.error].find(
      (text): text is string => typeof text === "string" && text !== "",
    ) ?? `La discussion n’a pas pu être créée (erreur ${status}).`
  )
}
