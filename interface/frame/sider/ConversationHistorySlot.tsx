import type { ConversationHistoryProps } from "#interface/conversation/history/list/ConversationHistory.tsx"
import { projectOfConversation } from "#interface/foundation/conversations/localConversations.ts"
import { PARTS } from "../parts.ts"
import { LatePart } from "../routes/KitZone.tsx"

/** The conversations of a project are listed on the project's own page. */
export function showsConversationHistory(pathname: string): boolean {
  if (pathname.startsWith("/guid")) return true
  const [, id] = /^\/conversation\/([^/]+)/.exec(pathname) ?? []
  return id !== undefined && !projectOfConversation(id)
}

/** Scrolls by itself: under the whole navigation, it would be out of sight. */
export function ConversationHistorySlot(props: ConversationHistoryProps) {
  const { ConversationHistory } = PARTS
  return (
    <div className="sider-history">
      <LatePart>
        <ConversationHistory {...props} />
      </LatePart>
    </div>
  )
}
