import { createContext, use, useMemo, type ReactNode } from "react"
import { useTranslation } from "react-i18next"
import { conversationProjectId } from "#interface/foundation/conversations/localConversations.ts"
import { groupHistory, type HistoryGroups } from "./groupHistory.ts"
import { useConversationHistory } from "./historyStore.ts"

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
  const all = history.conversations
  const grouped = useMemo(() => {
    const conversations = projectId ? all.filter((one) => conversationProjectId(one) === projectId) : all
    return { conversations, groupedHistory: groupHistory(conversations, t) }
  }, [all, projectId, t])
  const value = useMemo(() => ({ ...history, ...grouped }), [history, grouped])
  return <ConversationHistoryContext value={value}>{children}</ConversationHistoryContext>
}

export function useConversationHistoryContext(): ConversationHistoryValue {
  const value = use(ConversationHistoryContext)
  if (!value) throw new Error("useConversationHistoryContext must be used within ConversationHistoryProvider")
  return value
}
