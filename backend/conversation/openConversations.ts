import type { Call } from "#backend/http/route.ts"
import { projects } from "#backend/projects/projectTable.ts"
import type { Stored } from "#backend/storage/recordTable.ts"
import { conversations, type Conversation } from "./conversationTables.ts"

/** The conversations that the user may read, the last used first. */
export function openConversations({
  records,
  rightsOn,
}: Pick<Call, "records" | "rightsOn">): Stored<Conversation>[] {
  const open = new Set(
    records
      .list(projects)
      .filter((project) => rightsOn(project).permissions.includes("CHAT"))
      .map(({ id }) => id),
  )
  return records
    .list(conversations)
    .filter(({ projectId }) => !projectId || open.has(projectId))
    .sort((one, other) => (one.updatedAt < other.updatedAt ? 1 : -1))
}
