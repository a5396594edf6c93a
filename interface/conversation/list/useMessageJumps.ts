import { useEffect, useRef, useState } from "react"
import { useLocation } from "react-router"
import { onWindowEvent, type ChatMessageJump } from "#interface/foundation/state/windowEvents.ts"
import { sourceIdsOf, type DisplayItem } from "./displayItems.ts"

const HIGHLIGHT_MS = 2400

/**
 * Goes to the message that a search or another part of the page asks for. What was found by a search stays marked for a
 * moment; its row may come later, with the stored messages. Answers the id of the marked message.
 */
export function useMessageJumps(
  conversationId: string,
  items: readonly DisplayItem[],
  goToRow: ((key: string, how: Pick<ChatMessageJump, "align" | "behavior">) => void) | undefined,
): string | undefined {
  const { key, state } = useLocation() as { key: string; state: { targetMessageId?: string } | null }
  const target = state?.targetMessageId
  const [found, setFound] = useState<{ search: string; row: string; marked?: string }>()
  const search = `${key}:${target}`
  if (target && goToRow && found?.search !== search) {
    const row = items.find((item) => sourceIdsOf(item).includes(target))
    if (row) setFound({ search, row: row.id, marked: target })
  }
  const foundRow = found?.row
  useEffect(() => {
    if (foundRow === undefined) return undefined
    goToRow?.(foundRow, { align: "center" })
    const timer = setTimeout(() => setFound((before) => ({ ...before!, marked: undefined })), HIGHLIGHT_MS)
    return () => clearTimeout(timer)
  }, [found?.search, foundRow, goToRow])

  const latest = useRef(items)
  useEffect(() => void (latest.current = items), [items])
  useEffect(
    () =>
      onWindowEvent("orvel-chat-message-jump", (jump) => {
        if (jump?.conversationId !== conversationId) return
        const row = latest.current.find(
          (item) =>
            item.type !== "tool_summary" &&
            (item.id === jump.messageId || (jump.msgId !== undefined && item.msg_id === jump.msgId)),
        )
        if (row) goToRow?.(row.id, jump)
      }),
    [conversationId, goToRow],
  )
  return found?.marked
}
