import { useEffect, useRef, type FocusEvent } from "react"
import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import { useLayout } from "#interface/frame/layout/LayoutContext.ts"
import { blurActiveElement, inQuietWindow } from "#interface/frame/layout/quietWindow.ts"

const TOUCH_MS = 1_500
const WARM_UP_MS = 1_000

/**
 * On a small screen the field takes the focus from a touch only, since it brings the keyboard up. Elsewhere, who stays in
 * it is about to write: the conversation is made ready, once.
 */
export function useFieldFocus(conversationId: string) {
  const isMobile = useLayout()?.isMobile ?? false
  const touchedAt = useRef(-Infinity)
  const warmUp = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isWarm = useRef(false)
  const forgetWarmUp = () => clearTimeout(warmUp.current)

  useEffect(() => {
    if (isMobile) blurActiveElement()
  }, [isMobile])
  useEffect(() => forgetWarmUp, [])

  return {
    autoFocus: !isMobile,
    onPointerDown: () => void (touchedAt.current = performance.now()),
    onFocus({ currentTarget }: FocusEvent<HTMLElement>) {
      const isTouched = performance.now() - touchedAt.current < TOUCH_MS
      if (isMobile && (!isTouched || inQuietWindow())) return currentTarget.blur()
      if (isWarm.current) return
      forgetWarmUp()
      warmUp.current = setTimeout(() => {
        isWarm.current = true
        void conversation.warmup.invoke({ conversation_id: conversationId }).catch(() => {})
      }, WARM_UP_MS)
    },
    onBlur: forgetWarmUp,
  }
}
