import { projectOfConversation } from "#interface/foundation/conversations/localConversations.ts"
import { PARTS, type ConversationHistoryProps } from "../parts.ts"
import { LatePart } from "../routes/KitZone.tsx"

/** The conversations of a project are listed on the project's own page. */
export function showsConversationHistory(pathname: string): boolean {
  if (pathname.startsWith("/guid")) return true
  const [, id] = /^\/conversation\/([^/]+)/.exec(pathname) ?? []
  return id !== undefined && !projectOfConversation(id)
}

export function ConversationHistorySlot(props: ConversationHistoryProps) {
  const { ConversationHistory } = PARTS
  if (ConversationHistory)
    return (
      <>
        <hr />
        <LatePart>
          <ConversationHistory {...props} />
        </LatePart>
      </>
    )
  if (props.collapsed) return null
  return (
    <>
      <hr />
      <p className="sider-note">L’historique de vos discussions arrive bientôt.</p>
    </>
  )
}
