import { isExecutionMode, type ExecutionMode } from "#common/conversation/executionModes.ts"
import { localConversations } from "#interface/foundation/conversations/localConversations.ts"
import { changeLocalConversation } from "../history/changeLocalConversation.ts"

/** The thinking level last chosen for the conversation; it is kept, and goes, with its record. */
export function executionModeOf(conversationId: string): ExecutionMode | undefined {
  const mode = localConversations()[conversationId]?.extra.executionMode
  return isExecutionMode(mode) ? mode : undefined
}

export function setExecutionMode(conversationId: string, mode: ExecutionMode): void {
  changeLocalConversation(conversationId, ({ extra }) => ({ extra: { ...extra, executionMode: mode } }))
}
