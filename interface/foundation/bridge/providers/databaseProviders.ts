/*
 * Answers requests for the conversation list, stored messages and searches. The list is built from
 * local records filtered by project sets, while message conversion and search come from `core`,
 * which is called when such a request arrives.
 */
import { authHeaders } from "../../access/authFetch.ts"
import { backendBaseUrl } from "../../access/backendBaseUrl.ts"
import type { ConversationCore } from "../../conversations/conversationCore.ts"
import { loadHistoryMessages } from "../../conversations/loadHistoryMessages.ts"
import { localConversations } from "../../conversations/localConversations.ts"
import { projectSetsCache } from "../../projects/projectsChanged.ts"
import { visibleConversations } from "../../projects/projectSets.ts"
import { ipcBridge } from "../ipcBridge.ts"

export function installDatabaseProviders(core: () => Promise<ConversationCore>): void {
  const { database } = ipcBridge
  database.getUserConversations.provider(async () => {
    const sets = await projectSetsCache.read()
    // Latest change first: times 100 and 300 come out as 300, 100. The local records are read
    // after the wait for the project sets, so changes made during it are included.
    return visibleConversations(Object.values(localConversations()), sets).sort(
      (first, second) => second.modifyTime - first.modifyTime,
    )
  })
  database.getConversationMessages.provider(async ({ conversation_id, pageSize }) =>
    loadHistoryMessages(conversation_id, {
      baseUrl: backendBaseUrl,
      headers: await authHeaders(),
      toChat: (await core()).storedMessageToChat,
      limit: pageSize,
    }),
  )
  database.searchConversationMessages.provider(async (request) =>
    (await core()).searchConversationsProvider(request),
  )
}
