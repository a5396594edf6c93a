/*
 * Builds the object through which a conversation sends, stops and recalls its turns, and keeps one
 * for each conversation id in an imported cache. The first request ties together the streaming
 * endpoint, the context of each turn and the shared response stream; later requests get the same
 * object back. That identity matters, because the turns in flight and the history live inside the
 * instance: a second one could not stop the turns of the first.
 */
import { authHeaders } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"
import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import {
  conversationPlatformCache,
  type ConversationPlatform,
} from "#interface/foundation/conversations/conversationPlatforms.ts"
import { projectOfConversation } from "#interface/foundation/conversations/localConversations.ts"
import { postStreamRequest } from "#interface/foundation/conversations/postStreamRequest.ts"
import { readWorkingFolders } from "#interface/foundation/conversations/workingFolders.ts"
import { deliverRun } from "../delivery/conversationDeliveries.ts"
import { takeServerTitle } from "../titles/takeServerTitle.ts"
import { createConversationPlatform } from "./createConversationPlatform.ts"

/** The one platform of the conversation: whoever stops it reaches the turns in flight. */
export function conversationPlatformFor(conversationId: string): ConversationPlatform {
  const known = conversationPlatformCache.get(conversationId)
  if (known) return known
  const platform = createConversationPlatform({
    conversationId,
    endpoint: `${backendBaseUrl}/api/moex/messages`,
    getHeaders: authHeaders,
    fetchFn: postStreamRequest,
    // The project is looked up here as well, since it can change after the platform has been
    // cached.
    context: () => ({
      conversationId,
      projectId: projectOfConversation(conversationId),
      tenantId: "local",
      localFolders: readWorkingFolders(),
    }),
    emit: conversation.responseStream.emit,
    surRunTermine(runId) {
      // Neither promise is awaited: the title and the delivery go on by themselves once the run is
      // over.
      void takeServerTitle(conversationId)
      void deliverRun(conversationId, runId)
    },
  })
  conversationPlatformCache.set(conversationId, platform)
  return platform
}
