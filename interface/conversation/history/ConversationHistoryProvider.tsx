/*
 * Shares the conversation history with the components below it, whole or cut down to one project,
 * and grouped for display. The store supplies the conversations, the backend adds those this page
 * doesn't know, and a context carries the result. The provider also tells the store which
 * conversation the address shows.
 */
import { createContext, use, useEffect, useMemo, type ReactNode } from "react"
import { useTranslation } from "react-i18next"
import { useMatch } from "react-router"
import { conversationProjectId } from "#interface/foundation/conversations/localConversations.ts"
import { groupHistory, type HistoryGroups } from "./groupHistory.ts"
import { clearCompletionUnread, setActiveConversation, useConversationHistory } from "./historyStore.ts"
import { learnBackendConversations } from "./learnBackendConversations.ts"

export interface ConversationHistoryValue extends ReturnType<typeof useConversationHistory> {
  groupedHistory: HistoryGroups
}

const ConversationHistoryContext = createContext<ConversationHistoryValue | null>(null)

/** Lends the conversations, those of one project when it is given. */
export function ConversationHistoryProvider({
  projectId,
  children,
}: {
  projectId?: string
  children: ReactNode
}) {
  const history = useConversationHistory()
  const { t } = useTranslation()
  useConversationOnScreen()
  // A list limited to a project does not ask the backend; leaving the project for the full list
  // does.
  useEffect(() => {
    // The backend may not answer: the list then holds what this page knows.
    if (!projectId) learnBackendConversations().catch(() => {})
  }, [projectId])

  const all = history.conversations
  // Filtering comes before grouping, so the flat list and the groups hold the same conversations.
  // The translation function is a dependency because the grouping uses it.
  const grouped = useMemo(() => {
    const conversations = projectId ? all.filter((one) => conversationProjectId(one) === projectId) : all
    return { conversations, groupedHistory: groupHistory(conversations, t) }
  }, [all, projectId, t])
  // The order counts: the filtered conversations must replace the full list that history carries
  // under the same name.
  const value = useMemo(() => ({ ...history, ...grouped }), [history, grouped])
  return <ConversationHistoryContext value={value}>{children}</ConversationHistoryContext>
}

export function useConversationHistoryContext(): ConversationHistoryValue {
  const value = use(ConversationHistoryContext)
  // The context starts as null, so a component outside the provider fails here with a clear
  // message.
  if (!value) throw new Error("useConversationHistoryContext must be used within ConversationHistoryProvider")
  return value
}

/** Followed here, since most conversations are read without a list beside them. */
function useConversationOnScreen(): void {
  const id = useMatch("/conversation/:id")?.params.id
  useEffect(() => {
    // Any other address gives null, so no conversation stays active once the user has left it.
    // Opening one also clears its unread mark.
    setActiveConversation(id ?? null)
    if (id) clearCompletionUnread(id)
  }, [id])
}
