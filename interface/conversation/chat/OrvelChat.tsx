/*
 * Puts a conversation on the screen: its messages, an error with a retry, its deliverables and the
 * send box. `OrvelChat` sets up the message list and the root for local images, and `Chat` beneath
 * them loads the messages and lays out the parts. A failed load is tried again after a pause for
 * as long as new errors come.
 */
import { useEffect, type ReactNode } from "react"
import { errorText } from "#interface/foundation/access/httpErrors.ts"
import { LocalImageView } from "#interface/foundation/markdown/images/LocalImageView.tsx"
import { DeliverablesBar } from "../deliverables/DeliverablesBar.tsx"
import { MessageList } from "../list/MessageList.tsx"
import { MessageListProvider, useMessageLstCache } from "../messages/MessageListProvider.tsx"
import type { ModelSelection } from "./models/useModelSelection.ts"
import { OrvelSendBox } from "./OrvelSendBox.tsx"
import "./chat.css"

/**
 * Milliseconds between a failed load and the next try.
 */
const RETRY_MS = 5_000

interface OrvelChatProps {
  conversationId: string
  /** The folder that relative paths start from. */
  workspace?: string
  projectId?: string
  modelSelection: ModelSelection
  hideSendBox?: boolean
  /** Shown while nothing was said. */
  emptySlot?: ReactNode
}

/** A conversation with the assistant: what was said, the documents it produced, and where to go on. */
export function OrvelChat(props: OrvelChatProps) {
  // The empty default serves the image root alone; `Chat` receives the props as they came, with
  // `workspace` possibly undefined. The image provider is keyed by project, so a change of project
  // mounts everything beneath it anew.
  const { conversationId, workspace = "", projectId } = props
  return (
    <MessageListProvider conversationId={conversationId}>
      <LocalImageView.Provider key={projectId} value={{ root: workspace, projectId }}>
        <Chat {...props} />
      </LocalImageView.Provider>
    </MessageListProvider>
  )
}

/**
 * Apart from `OrvelChat` so that its hooks run beneath the message list provider.
 */
function Chat({ conversationId, workspace, modelSelection, hideSendBox = false, emptySlot }: OrvelChatProps) {
  // `emptySlot` waits for `isLoaded`, or a conversation with messages would look empty while they
  // load.
  const { data: isLoaded, error, reload } = useMessageLstCache(conversationId)
  // The service may come back by itself.
  useEffect(() => {
    // Each change of `error` starts a new wait of 5 s. When the error goes, or the chat is
    // unmounted, the cleanup cancels the pending try; the button below may reload sooner.
    if (error === undefined) return
    const timer = setTimeout(() => void reload(), RETRY_MS)
    return () => clearTimeout(timer)
  }, [error, reload])
  return (
    <div className="chat">
      <MessageList conversationId={conversationId} workspace={workspace} emptySlot={isLoaded && emptySlot} />
      {error !== undefined && (
        <div className="chat-foot">
          <div className="frame-error" role="alert">
            <p>{errorText(error, "charger cette discussion")}</p>
            <button type="button" className="frame-button" onClick={() => void reload()}>
              Réessayer
            </button>
          </div>
        </div>
      )}
      <DeliverablesBar conversationId={conversationId} />
      {!hideSendBox && <OrvelSendBox conversationId={conversationId} modelSelection={modelSelection} />}
    </div>
  )
}
