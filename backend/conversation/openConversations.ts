/*
 * Lists the conversations of the projects where the user may chat, together with those that have
 * no project. Both the plain list and the search go through it, so they share the same rights and
 * order.
 */
import { openProjects } from "#backend/access/openProjects.ts"
import type { Call } from "#backend/http/route.ts"
import type { Stored } from "#backend/storage/recordTable.ts"
import { conversations, type Conversation } from "./conversationTables.ts"

/** The conversations that the user may read, the last used first. */
export function openConversations(call: Pick<Call, "records" | "rightsOn">): Stored<Conversation>[] {
  const open = new Set(openProjects(call, { permission: "CHAT", changes: false }).map(({ id }) => id))
  return call.records
    .list(conversations)
    .filter(({ projectId }) => !projectId || open.has(projectId))
    .sort((one, other) => (one.updatedAt < other.updatedAt ? 1 : -1))
}
