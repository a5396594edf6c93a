/*
 * Shows a message list on generated rows, with no stored conversation behind it. Opening fills the
 * store of a fixed conversation and then mounts the list; answering streams text into that same
 * conversation, which the list follows through its provider.
 */
import { useEffect, useState } from "react"
import { useSearchParams } from "react-router"
import { holdMessages, messagesOf } from "../../messages/conversationMessages.ts"
import { MessageListProvider } from "../../messages/MessageListProvider.tsx"
import { MessageList } from "../MessageList.tsx"
import { exampleMessages } from "./exampleMessages.ts"
import { writeAnswer } from "./writeAnswer.ts"

const CONVERSATION = "exemple"

/** A conversation without its service: `messages` of them in the address, and an answer that comes at the press of a button. */
export function ConversationExample() {
  const [query] = useSearchParams()
  // Without the parameter there are 12 rows; a value that isn't a number becomes NaN, which yields
  // an empty list.
  const count = Number(query.get("messages") ?? 12)
  const [isShown, setShown] = useState(false)
  useEffect(() => holdMessages(CONVERSATION), [])
  const open = () => {
    // The rows are there before the list mounts, so its first frame already has them.
    messagesOf(CONVERSATION).hydrate(exampleMessages(CONVERSATION, count))
    setShown(true)
  }
  return (
    <div style={{ display: "flex", flexDirection: "column", height: "calc(100vh - 150px)" }}>
      <div className="dec">
        <button type="button" className="btn" onClick={open}>
          Ouvrir
        </button>
        <button type="button" className="btn" onClick={() => void writeAnswer(CONVERSATION)}>
          Répondre
        </button>
      </div>
      {isShown && (
        <MessageListProvider conversationId={CONVERSATION}>
          <MessageList conversationId={CONVERSATION} />
        </MessageListProvider>
      )}
    </div>
  )
}
