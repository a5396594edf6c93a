import { defaultModelSelection } from "../access/defaultModel.ts"
import type { LocalConversation } from "./localConversations.ts"

export function newConversationId(): string {
  const random = Math.floor(Math.random() * 2 ** 32).toString(16)
  return `conv-${random}${Date.now().toString(16)}`
}

/** A record without a project, for a conversation that the page learns of. */
export function newLocalConversation(id: string, name: string, time: number): LocalConversation {
  const { apiKey: _, ...model } = defaultModelSelection()
  return {
    id,
    name,
    type: "orvel",
    createTime: time,
    modifyTime: time,
    model,
    extra: { workspace: "/tmp/orvel-demo", customWorkspace: false },
  }
}
