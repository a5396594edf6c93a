import { useRef, type KeyboardEvent } from "react"
import { insertText } from "../insertText.ts"
import { messagesOf } from "../../messages/conversationMessages.ts"
import { browseHistory, pastInputs, type HistoryPlace } from "./browseHistory.ts"

/** Brings earlier messages back with the arrow keys. */
export function useInputHistory(conversationId: string) {
  const place = useRef<HistoryPlace>(undefined)
  return {
    /** The user writes again: what is in the box is his new message. */
    leave: () => void (place.current = undefined),

    handleKey(event: KeyboardEvent<HTMLTextAreaElement>): boolean {
      const { key, currentTarget: field } = event
      if (event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return false
      if (key !== "ArrowUp" && !place.current) return false
      const shown = browseHistory(key, place.current, {
        inputs: pastInputs(messagesOf(conversationId).get()),
        text: field.value,
        isOnFirstLine: !field.value.slice(0, field.selectionStart).includes("\n"),
      })
      if (!shown) return false
      // As if it were typed: undoing it brings back what was in the box.
      field.select()
      insertText(field, shown.text)
      place.current = shown.place
      return true
    },
  }
}
