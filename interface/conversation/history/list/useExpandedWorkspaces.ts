import { useEffect, useState } from "react"
import { localStore } from "#interface/foundation/storage/safeStorage.ts"
import type { TimelineSection } from "../groupHistory.ts"
import { useConversationHistory } from "../historyStore.ts"
import { notifyExpandedWorkspaces, readExpandedWorkspaces, WORKSPACE_EXPANSION_KEY } from "../workspaces.ts"
import { toggled } from "./historyRows.ts"

/** The folders whose conversations are shown, kept from one opening of the list to the next. */
export function useExpandedWorkspaces(sections: readonly TimelineSection[]) {
  const [expanded, setExpanded] = useState(readExpandedWorkspaces)
  const [isBegun, setBegun] = useState(expanded.length > 0)
  const shown = sections.flatMap(({ items }) =>
    items.flatMap((item) => (item.type === "workspace" ? item.workspaceGroup.workspace : [])),
  )
  // Of every project: the list of one must not forget the folders of the others.
  const all = new Set(useConversationHistory().conversations.map(({ extra }) => extra.workspace))

  if (shown.length > 0) {
    // Whoever has chosen nothing yet sees everything.
    const next = isBegun ? expanded.filter((workspace) => all.has(workspace)) : shown
    if (next.length !== expanded.length) setExpanded(next)
    if (!isBegun) setBegun(true)
  }
  useEffect(() => {
    localStore.setJson(WORKSPACE_EXPANSION_KEY, expanded)
    notifyExpandedWorkspaces(expanded)
  }, [expanded])

  return { expanded, toggle: (workspace: string) => setExpanded(toggled(expanded, workspace)) }
}
