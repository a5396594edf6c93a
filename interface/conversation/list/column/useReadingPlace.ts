import { useCallback, useLayoutEffect, useRef, useState } from "react"
import type { ChatMessageJump } from "#interface/foundation/state/windowEvents.ts"
import { isUserText, type UiMessage } from "../../messages/uiMessage.ts"
import { keepReadingPlace, type ReadingPlace } from "./readingPlace.ts"
import type { RowColumnHandle } from "./RowColumn.tsx"

/** Between a row and the edge it was brought to. */
const GAP = 10

/** Follows the answers, until the reader goes elsewhere; his own message brings him back to the end. */
export function useReadingPlace(column: RowColumnHandle | null, list: readonly UiMessage[]) {
  const place = useRef<ReadingPlace>(undefined)
  const [isFar, setFar] = useState(false)
  // Before the first frame, which is to show the end.
  useLayoutEffect(() => {
    if (!column) return undefined
    const kept = keepReadingPlace(column, setFar)
    place.current = kept
    return () => {
      kept.stop()
      setFar(false)
    }
  }, [column])

  const last = list.at(-1)
  const sent = last && isUserText(last) ? last.id : undefined
  useLayoutEffect(() => {
    // Once the message is drawn, and before anybody sees the list without it.
    if (sent !== undefined) queueMicrotask(() => place.current?.follow())
  }, [sent])

  const goToRow = useCallback(
    (key: string, { align = "start", behavior = "smooth" }: Pick<ChatMessageJump, "align" | "behavior">) => {
      const top = () => {
        const { scroller } = column!
        const row = column!.placeOf(key)
        if (!row) return scroller.scrollTop
        const room = scroller.clientHeight - row.height
        const above = { start: GAP, center: Math.max(GAP, room / 2), end: room - GAP }[align]
        return Math.max(0, Math.min(row.top - above, scroller.scrollHeight - scroller.clientHeight))
      }
      requestAnimationFrame(() => place.current?.goTo(top, behavior === "smooth"))
    },
    [column],
  )
  const goToEnd = () => place.current?.follow(true)
  return { isFar, goToEnd, goToRow }
}
