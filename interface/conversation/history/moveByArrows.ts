import type { KeyboardEvent } from "react"

const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 }

/** The up and down arrows go from one of these elements to the next; at an end they stay. */
export function moveByArrows(
  event: KeyboardEvent,
  stops: HTMLElement[],
  current = stops.indexOf(document.activeElement as HTMLElement),
): void {
  const step = STEPS[event.key]
  if (!step) return
  event.preventDefault()
  stops[current + step]?.focus()
}
