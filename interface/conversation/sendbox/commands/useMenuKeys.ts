import { useState, type KeyboardEvent } from "react"

interface MenuKeys {
  count: number
  /** The menu begins anew with each. */
  state: string
  select(index: number): void
  close(): void
}

/** The choice in a menu that follows the keys typed in the field. */
export function useMenuKeys({ count, state, select, close }: MenuKeys) {
  const [chosen, setChosen] = useState({ state, index: 0 })
  const activeIndex = chosen.state === state ? chosen.index : 0
  const setActiveIndex = (index: number) => setChosen({ state, index })
  return {
    activeIndex,
    setActiveIndex,
    handleKey({ key, shiftKey }: KeyboardEvent): boolean {
      if (key === "Escape") close()
      else if (key === "ArrowDown") setActiveIndex((activeIndex + 1) % count)
      else if (key === "ArrowUp") setActiveIndex((activeIndex - 1 + count) % count)
      else if (key === "Enter" && !shiftKey) select(activeIndex)
      else return false
      return true
    },
  }
}
