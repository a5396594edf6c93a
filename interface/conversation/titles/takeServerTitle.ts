import { readJson } from "#interface/foundation/access/readJson.ts"
import { localConversations } from "#interface/foundation/conversations/localConversations.ts"
import { pollServerTitle } from "#interface/foundation/conversations/pollServerTitle.ts"
import { changeLocalConversation } from "../history/changeLocalConversation.ts"

/** After a run: a conversation that nobody named takes the title that the backend found for it. */
export async function takeServerTitle(conversationId: string): Promise<void> {
  const path = `/api/moex/conversations/${encodeURIComponent(conversationId)}?limit=1`
  await pollServerTitle({
    lireNomLocal: () => localConversations()[conversationId]?.name,
    lireTitreServeur: async () =>
      (await readJson<{ conversation?: { title?: string } }>(path)).conversation?.title,
    // The user may have chosen a name that reads like one of ours.
    renommer: (name) =>
      changeLocalConversation(conversationId, ({ extra }) => (extra.namedByUser ? undefined : { name })),
  })
}
