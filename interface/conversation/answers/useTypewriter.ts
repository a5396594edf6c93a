import { useEffect, useRef, useState } from "react"
import { markTypewriterDone, nextTypedLength, typedLength, wholeWords } from "./typewriter.ts"

const STEP_MS = 25
/** What is longer is an address or another mark of the text, for which nobody waits. */
const LONGEST_WORD = 24

interface Typed {
  messageKey: string
  text: string
}

/** The part of a text that shows: it follows what comes at a steady pace. A text that was replaced shows whole. */
export function useTypewriter({
  enabled,
  messageKey,
  targetContent,
}: {
  enabled: boolean
  messageKey: string
  targetContent: string
}): string {
  // A row that left the view and comes back goes on from where it was.
  const begin = () => ({ messageKey, text: targetContent.slice(0, typedLength(messageKey)) })
  const [typed, setTyped] = useState<Typed>(begin)
  let shown = typed.messageKey === messageKey ? typed : begin()
  if (enabled && !targetContent.startsWith(shown.text)) shown = { messageKey, text: targetContent }
  if (shown !== typed) setTyped(shown)

  const latest = useRef({ shownLength: 0, target: "" })
  useEffect(() => {
    latest.current = { shownLength: shown.text.length, target: targetContent }
    markTypewriterDone(messageKey, enabled ? shown.text.length : targetContent.length)
  }, [enabled, messageKey, targetContent, shown.text.length])

  const isBehind = enabled && shown.text.length < targetContent.length
  useEffect(() => {
    if (!isBehind) return undefined
    let length = latest.current.shownLength
    let last = performance.now()
    const timer = setInterval(() => {
      const { shownLength, target } = latest.current
      // Timers come late in a busy page, and rarely in a hidden one.
      const steps = Math.max(1, Math.round((performance.now() - last) / STEP_MS))
      last = performance.now()
      for (let step = 0; step < steps && length < target.length; step++)
        length = nextTypedLength({ currentLength: length, targetLength: target.length })
      if (length <= shownLength) return
      const text = wholeWords(target, length)
      if (text.length - length > LONGEST_WORD) length = text.length
      setTyped({ messageKey, text })
    }, STEP_MS)
    return () => clearInterval(timer)
  }, [isBehind, messageKey])
  return enabled ? shown.text : targetContent
}
