/*
 * Applies a read mark, an archiving or its reverse to the messages of one conversation. It reads
 * one page of them with their present state, then sends a request only for what differs, one
 * message at a time.
 */
import { type GraphMessage, type GraphPage, graphPath, immutable, odata } from "./graphApi.ts"
import type { ThreadGesture } from "./messages.ts"
import type { OutlookFolders } from "./outlookFolders.ts"
import type { ProviderApi } from "./providerApi.ts"

const MESSAGES_HANDLED = 50

/** Marks and files the messages of a conversation. Those that the user filed elsewhere are not moved. */
export async function modifierFilOutlook(
  graph: ProviderApi,
  folders: OutlookFolders,
  threadId: string,
  { lu, archive }: ThreadGesture,
): Promise<void> {
  if (lu === undefined && archive === undefined) return
  const { value: messages = [] } = await graph.ask<GraphPage<GraphMessage>>(
    "modifier",
    immutable({
      path: "/me/messages",
      query: {
        $filter: `conversationId eq ${odata(threadId)}`,
        $select: "id,isRead,parentFolderId",
        $top: MESSAGES_HANDLED,
      },
    }),
  )
  // An undefined `archive` also picks the second row, but `source` then stays undefined and
  // nothing moves.
  const [from, destinationId, label] = archive
    ? ["inbox", "archive", "archiver"]
    : ["archive", "inbox", "ramener"]
  const source = archive === undefined ? undefined : await folders.idDossier(from)

  for (const { id, isRead, parentFolderId } of messages) {
    if (!id) continue
    if (lu !== undefined && lu !== isRead) {
      // The identifier used here still serves for the move below, and afterwards, because it is an
      // immutable one.
      await graph.ask(
        "modifier lu",
        immutable({ method: "PATCH", path: graphPath`/me/messages/${id}`, body: { isRead: lu } }),
      )
    }
    // An empty `source`, from a mailbox without that folder, moves nothing.
    if (source && parentFolderId === source) {
      await graph.ask(
        label,
        immutable({ method: "POST", path: graphPath`/me/messages/${id}/move`, body: { destinationId } }),
      )
    }
  }
}
