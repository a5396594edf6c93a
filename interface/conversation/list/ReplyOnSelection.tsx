/*
 * Shows a reply button by the text selected in a message, except in the mobile layout. Releasing
 * the mouse turns the selection into an offer, which places the button; pressing the button emits
 * the quote on the event bus and clears offer and selection. A press elsewhere or a scroll
 * withdraws the offer.
 */
import { Reply } from "lucide-react"
import { useEffect, useRef, useState } from "react"
import { useTranslation } from "react-i18next"
import { eventBus, type ReplyQuote } from "#interface/foundation/state/eventBus.ts"
import { useLayout } from "#interface/frame/layout/LayoutContext.ts"
import { useMessageList } from "../messages/MessageListProvider.tsx"
import { messageRowOf, selectionOf } from "./selectionOf.ts"

/**
 * Pixels reckoned with when placing the button: its height, its distance from the selection and
 * the room kept at either side of the window.
 */
const HEIGHT = 32
const GAP = 8
const HALF_WIDTH = 60
/** The selection is settled a moment after the button is released. */
const SETTLE_MS = 20
/**
 * Each scroll event restarts this wait, so the offer goes once scrolling has paused.
 */
const SCROLL_REST_MS = 100

interface Offer {
  /**
   * Both are relative to the window, as `getBoundingClientRect` gives them.
   */
  top: number
  left: number
  text: string
  messageId: string
}

/** Offers to answer the passage that was selected in a message. */
export function ReplyOnSelection() {
  // The listeners belong to `ReplyButton`, so on mobile none are registered.
  const isMobile = useLayout()?.isMobile
  return isMobile ? null : <ReplyButton />
}

function ReplyButton() {
  const { t } = useTranslation()
  const list = useMessageList()
  const button = useRef<HTMLButtonElement>(null)
  const [offer, setOffer] = useState<Offer>()

  useEffect(() => {
    const listening = new AbortController()
    const { signal } = listening
    let settling: ReturnType<typeof setTimeout>
    let resting: ReturnType<typeof setTimeout>
    const isOnButton = (event: Event) => event.composedPath().includes(button.current!)
    document.addEventListener(
      "mouseup",
      (event) => {
        // Taken now and not in the timer: the composed path is empty once the event has been
        // dispatched.
        const released = event.composedPath()[0] as Node
        clearTimeout(settling)
        if (!isOnButton(event))
          settling = setTimeout(() => setOffer(offerFor(selectionOf(released))), SETTLE_MS)
      },
      { signal },
    )
    document.addEventListener("mousedown", (event) => isOnButton(event) || setOffer(undefined), { signal })
    const hideAtRest = () => {
      clearTimeout(resting)
      resting = setTimeout(() => setOffer(undefined), SCROLL_REST_MS)
    }
    // Scroll events of inner elements do not bubble; capturing lets the document hear them.
    document.addEventListener("scroll", hideAtRest, { capture: true, passive: true, signal })
    // The signal removes all three listeners, but the timers need clearing, or they would still
    // set state after unmounting.
    return () => {
      listening.abort()
      clearTimeout(settling)
      clearTimeout(resting)
    }
  }, [])

  if (!offer) return null
  const { top, left, text, messageId } = offer
  const reply = () => {
    // Looked up at the press; a message that has left the list, or has no position, counts as
    // left.
    const position: ReplyQuote["position"] = list.find(({ id }) => id === messageId)?.position ?? "left"
    eventBus.emit("sendbox.reply", { messageId, content: text, position })
    setOffer(undefined)
    document.getSelection()?.removeAllRanges()
  }
  return (
    <button
      ref={button}
      type="button"
      className="reply-button"
      style={{ top, left }}
      // Before the press takes the selection away.
      onMouseDown={(event) => {
        event.preventDefault()
        reply()
      }}
    >
      <Reply size={14} aria-hidden />
      {t("common.reply")}
    </button>
  )
}

function offerFor(selection: Selection | undefined): Offer | undefined {
  // The row where the selection began decides, even if the selection runs on into another message.
  const row = selection && messageRowOf(selection.anchorNode)
  if (!row) return undefined
  const { top, bottom, left, width } = selection.getRangeAt(0).getBoundingClientRect()
  // With the selection's top at 100 the button stands at 60. At 30 it would be at -10, so it goes
  // below the selection.
  const above = top - HEIGHT - GAP
  return {
    top: above < 0 ? bottom + GAP : above,
    left: Math.min(Math.max(left + width / 2, HALF_WIDTH), window.innerWidth - HALF_WIDTH),
    text: selection.toString().trim(),
    messageId: row.id.slice("message-".length),
  }
}
