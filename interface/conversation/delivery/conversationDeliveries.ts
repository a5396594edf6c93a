/*
 * Binds the delivery functions to the running application: the desktop bridge, the backend's list
 * of deliverables, the local messages and the project a conversation belongs to. After a run it
 * has the documents written; when a conversation is opened it rebuilds their states without
 * writing a file.
 */
import type { StoredMessage } from "#common/conversation/storedConversation.ts"
import { readJson } from "#interface/foundation/access/readJson.ts"
import { deliveryRunOf } from "#interface/foundation/conversations/deliveryStore.ts"
import { projectOfConversation } from "#interface/foundation/conversations/localConversations.ts"
import { messagesOf } from "../messages/conversationMessages.ts"
import { isUserText } from "../messages/uiMessage.ts"
import { desktopDeliver } from "./desktopDeliver.ts"
import { loadDeliverables } from "./loadDeliverables.ts"
import { restoreDeliveryState } from "./restoreDeliveryState.ts"
import { syncRunDeliveries } from "./syncRunDeliveries.ts"

/** Writes what a run produced into the user's folder. Called again, without a run, it retries the last one. */
export async function deliverRun(
  conversationId: string,
  runId = deliveryRunOf(conversationId),
): Promise<void> {
  const projectId = projectOfConversation(conversationId)
  // A conversation outside a project, or with no run on record, leaves before any status is set,
  // so screens show no failure for it.
  if (!projectId || !runId) return
  await syncRunDeliveries({
    pont: desktopDeliver(),
    projectId,
    conversationId,
    runId,
    chargerLivrables: loadDeliverables,
    aPublie: () => hasPublished(conversationId),
  })
}

/** Finds again where the documents of an opened conversation stand. */
export async function restoreDeliveries(conversationId: string): Promise<void> {
  await restoreDeliveryState({
    projectId: projectOfConversation(conversationId),
    conversationId,
    chargerLivrables: loadDeliverables,
    chargerLaPortee: lastRunOf,
  })
}

/**
 * Looks at the messages after the user's last text. With no such text findLastIndex gives -1, so
 * the slice starts at 0 and takes the whole list.
 */
function hasPublished(conversationId: string): boolean {
  const list = messagesOf(conversationId).get()
  return list
    .slice(list.findLastIndex(isUserText) + 1)
    .some(
      (row) => row.type === "tool_group" && row.content.some((tool) => tool.toolName === "publier_livrable"),
    )
}

async function lastRunOf(conversationId: string): Promise<string | undefined> {
  const { messages } = await readJson<{ messages: StoredMessage[] }>(
    `/api/moex/conversations/${encodeURIComponent(conversationId)}?limit=50`,
  )
  // The latest message with a checkpoint names the run. A failed request rejects here, and
  // restoreDeliveryState turns that into an unknown run.
  return messages.findLast(({ contentJson }) => contentJson?.checkpoint)?.contentJson?.checkpoint.runId
}
