import { splitAttachedFiles } from "#common/conversation/attachedFiles.ts"
import { titleFromText } from "#common/conversation/titleFromText.ts"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import { NEW_DISCUSSION_NAME } from "#interface/foundation/conversations/conversationNames.ts"
import { changeLocalConversation } from "../history/changeLocalConversation.ts"
import { stripReasoningTags } from "../messages/answerText.ts"
import { isUserText, type UiMessage } from "../messages/uiMessage.ts"

/** Names a conversation after the user's first words, while it still has the name it was opened with. */
export async function syncTitleFromHistory(conversationId: string, text?: string): Promise<void> {
  try {
    const known = await ipcBridge.conversation.get.invoke({ id: conversationId })
    if (known?.name !== NEW_DISCUSSION_NAME) return
    const messages = await ipcBridge.database.getConversationMessages.invoke({
      conversation_id: conversationId,
      page: 0,
      pageSize: 1_000,
    })
    const title = titleFromMessages(messages as UiMessage[], text)
    if (!title) return
    // The user may have named it during the reading.
    changeLocalConversation(conversationId, ({ name }) =>
      name === NEW_DISCUSSION_NAME ? { name: title } : undefined,
    )
  } catch (error) {
    console.error("Failed to auto-update conversation title:", error)
  }
}

/** The first of the user's messages that says something; else the text being sent. */
export function titleFromMessages(messages: readonly UiMessage[], text = ""): string | undefined {
  for (const said of [...messages.filter(isUserText).map(({ content }) => content.content), text]) {
    const title = titleFromText(stripReasoningTags(splitAttachedFiles(said).text))
    if (title) return title
  }
  return undefined
}
