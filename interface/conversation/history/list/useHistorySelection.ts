import { useState } from "react"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"

const NONE: ReadonlySet<string> = new Set()

/** The conversations chosen to be deleted together; the choice ends with the batch mode. */
export function useHistorySelection(batchMode: boolean, listed: readonly LocalConversation[]) {
  const [chosen, setChosen] = useState(NONE)
  if (!batchMode && chosen !== NONE) setChosen(NONE)
  // One that left the list meanwhile is chosen no more.
  const selected = new Set(chosen.size > 0 ? listed.map(({ id }) => id).filter((id) => chosen.has(id)) : [])
  const allSelected = listed.length > 0 && selected.size === listed.length
  return {
    selected,
    allSelected,
    toggle(id: string) {
      const next = new Set(selected)
      if (!next.delete(id)) next.add(id)
      setChosen(next)
    },
    toggleAll: () => setChosen(allSelected ? NONE : new Set(listed.map(({ id }) => id))),
  }
}
