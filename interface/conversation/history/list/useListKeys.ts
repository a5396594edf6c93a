import { useState, type FocusEvent, type KeyboardEvent } from "react"
import { moveByArrows } from "../moveByArrows.ts"

/** What the keyboard reaches in a row; the row's other buttons name it by `data-row` alone. */
const STOP = "[data-stop]"

const stopsIn = (list: Element) => [...list.querySelectorAll<HTMLElement>(STOP)]

/** Where the keyboard goes when this row is deleted. */
export function stopBeside(row: string): HTMLElement | undefined {
  const list = document.getElementById(`c-${row}`)?.closest("[role=group]")
  const stops = list ? stopsIn(list) : []
  const at = stops.findIndex(({ dataset }) => dataset.row === row)
  return stops[at + 1] ?? stops[at - 1]
}

/** Thousands of rows are one stop of the Tab key; inside, the arrows go from row to row. */
export function useListKeys() {
  const [focusedRow, setFocusedRow] = useState<string>()

  const around = {
    tabIndex: focusedRow === undefined ? 0 : -1,
    onFocus({ target, currentTarget }: FocusEvent<HTMLElement>) {
      if (target !== currentTarget) return setFocusedRow(target.dataset.row)
      const current = currentTarget.querySelector<HTMLElement>(`[aria-current]${STOP}`)
      ;(current ?? stopsIn(currentTarget)[0])?.focus()
    },
    onBlur({ currentTarget, relatedTarget }: FocusEvent<HTMLElement>) {
      if (!currentTarget.contains(relatedTarget)) setFocusedRow(undefined)
    },
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      const stops = stopsIn(event.currentTarget)
      const { row } = (event.target as HTMLElement).dataset
      moveByArrows(
        event,
        stops,
        stops.findIndex(({ dataset }) => dataset.row === row),
      )
    },
  }

  return { focusedRow, around }
}
