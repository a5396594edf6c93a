/*
 * Returns a function that starts a quiet window, takes the focus away, brings the tabs in line
 * with the conversation's workspace and then navigates to it.
 */
import { useNavigate } from "react-router"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import { useConversationTabs } from "#interface/foundation/tabs/ConversationTabsProvider.tsx"
import { blurActiveElement, startQuietWindow } from "#interface/frame/layout/quietWindow.ts"

/** Goes to a conversation; those that share a folder of the user's keep their tabs beside it. */
export function useOpenConversation(): (conversation: LocalConversation, state?: object) => void {
  const { activeTab, closeAllTabs, openTab } = useConversationTabs()
  const navigate = useNavigate()
  return (conversation, state) => {
    const { customWorkspace, workspace } = conversation.extra
    startQuietWindow()
    blurActiveElement()
    // Tabs survive only if the conversation has a custom workspace and the active tab shares it.
    // This comes before `openTab`, or the new tab would be closed with the others.
    if (!customWorkspace || activeTab?.workspace !== workspace) closeAllTabs()
    if (customWorkspace) openTab(conversation)
    void navigate(`/conversation/${encodeURIComponent(conversation.id)}`, { state })
  }
}
