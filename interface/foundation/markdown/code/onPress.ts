import type { MouseEvent } from "react"

/** Acts when the main button goes down: while an answer is written, its blocks may have moved before it comes up. */
export function onPress(act: () => void) {
  return {
    onMouseDown(event: MouseEvent) {
      if (event.button !== 0) return
      event.preventDefault()
      act()
    },
    // From the keyboard.
    onClick(event: MouseEvent) {
      if (event.detail === 0) act()
    },
  }
}
