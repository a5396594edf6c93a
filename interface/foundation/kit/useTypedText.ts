import { useRef } from "react"

const TEXT_TYPES = new Set(["text", "search", "email", "tel", "url", "number", "password"])

type TextField = HTMLInputElement | HTMLTextAreaElement

/** Dates, lists, tick boxes and files are chosen again in one gesture; a typed text is not. */
function isTextField(target: EventTarget): target is TextField {
  return (
    target instanceof HTMLTextAreaElement ||
    (target instanceof HTMLInputElement && TEXT_TYPES.has(target.type))
  )
}

/** Tells whether closing a window would lose text: each field is compared with what it held when first entered. */
export function useTypedText() {
  const baselines = useRef(new Map<TextField, string>()).current
  return {
    noteFocus(target: EventTarget) {
      if (isTextField(target) && !baselines.has(target)) baselines.set(target, target.value)
    },
    /** Answers whether the input came from a text field. */
    noteInput(target: EventTarget): boolean {
      if (!isTextField(target)) return false
      if (!baselines.has(target)) baselines.set(target, "")
      return true
    },
    hasTypedText: () =>
      [...baselines].some(([field, baseline]) => field.isConnected && field.value !== baseline),
  }
}
