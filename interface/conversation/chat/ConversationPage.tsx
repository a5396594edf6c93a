/*
 * Shows the conversation whose id stands in the address. The record comes from a read through the
 * bridge, or from the local conversations until that read answers, and goes down to
 * `OrvelConversationView`, which draws the title and the chat. Two effects keep it fresh: one
 * reads again when this conversation is reported as updated, the other asks for a title while it
 * still bears the default name.
 */
import { useEffect } from "react"
import { useParams } from "react-router"
import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import { NEW_DISCUSSION_NAME } from "#interface/foundation/conversations/conversationNames.ts"
import {
  conversationProjectId,
  localConversations,
  type LocalConversation,
} from "#interface/foundation/conversations/localConversations.ts"
import { useReading } from "#interface/foundation/loading/useReading.ts"
import { useLayout } from "#interface/frame/layout/LayoutContext.ts"
import { Notice } from "#interface/frame/layout/Notice.tsx"
import { FullPageSpinner } from "#interface/frame/routes/FullPageSpinner.tsx"
import { syncTitleFromHistory } from "../titles/autoTitle.ts"
import { useModelSelection } from "./models/useModelSelection.ts"
import { OrvelChat } from "./OrvelChat.tsx"
import "./chat.css"

/** One conversation, by the address. */
export default function ConversationPage() {
  const id = useParams().id!
  const { data, error, isReading, reload } = useReading(id, () => conversation.get.invoke({ id }))
  // What the page knows already is there at once.
  const record = data ?? localConversations()[id]

  // Events of other conversations and other actions are ignored. The effect returns what `on`
  // gives back, so that the subscription ends with the page or with the id.
  useEffect(
    () =>
      conversation.listChanged.on(({ conversationId, action }) => {
        if (conversationId === id && action === "updated") void reload()
      }),
    [id, reload],
  )
  // Depends on the name and not on the whole record, so a reload that leaves the name alone does
  // not ask again.
  useEffect(() => {
    if (record?.name === NEW_DISCUSSION_NAME) void syncTitleFromHistory(id)
  }, [id, record?.name])

  // Tested before loading and error, so a record known locally is shown even while the read runs
  // or after it failed. The key remounts the view for another id: state set once at mount, such as
  // the execution mode in the send box, would otherwise carry over.
  if (record) return <OrvelConversationView key={id} conversation={record} />
  if (isReading) return <FullPageSpinner />
  // Neither record, reading nor error: the read ended and found nothing, so no retry is offered.
  if (error === undefined)
    return (
      <Notice alert>
        <p>Cette conversation n’est plus disponible.</p>
      </Notice>
    )
  return (
    <Notice alert>
      <p>Impossible de charger la conversation. </p>
      <button type="button" className="frame-button" onClick={() => void reload()}>
        Réessayer
      </button>
    </Notice>
  )
}

/**
 * A record whose type is not « orvel » gets its heading and no chat. The model selection is still
 * read for it, since hooks must run on every render.
 */
function OrvelConversationView({ conversation: record }: { conversation: LocalConversation }) {
  const { id, name, type, extra } = record
  // Without a layout the screen counts as large and the heading is shown.
  const isMobile = useLayout()?.isMobile ?? false
  const modelSelection = useModelSelection(record)
  return (
    <div className="conversation-page">
      {/* On a small screen the title bar says it. */}
      {!isMobile && (
        <header className="conversation-head">
          <h1 title={name}>{name}</h1>
        </header>
      )}
      {type === "orvel" && (
        <OrvelChat
          conversationId={id}
          workspace={extra.workspace}
          projectId={conversationProjectId(record)}
          modelSelection={modelSelection}
        />
      )}
    </div>
  )
}
