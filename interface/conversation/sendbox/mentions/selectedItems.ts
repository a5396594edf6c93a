import type { SelectedWorkspaceItem } from "#interface/foundation/state/eventBus.ts"

/** A file or folder of the workspace chosen for the next message, or its path alone. */
export type WorkspaceSelectionItem = string | SelectedWorkspaceItem

export function pathOf(item: WorkspaceSelectionItem): string {
  return typeof item === "string" ? item : item.path
}

/** Adds what is not there yet; what is known of a file takes the place of its path alone. */
export function mergeSelectedItems(
  current: readonly WorkspaceSelectionItem[],
  incoming: readonly WorkspaceSelectionItem[],
): WorkspaceSelectionItem[] {
  const items = new Map(current.map((item) => [pathOf(item), item]))
  for (const item of incoming)
    if (pathOf(item) && typeof (items.get(pathOf(item)) ?? "") === "string") items.set(pathOf(item), item)
  return [...items.values()]
}

/** Who keeps each chosen item: the text that names it, or the user's choice elsewhere. */
export interface Ownership {
  known: ReadonlyMap<string, WorkspaceSelectionItem>
  byMention: ReadonlySet<string>
  everByMention: ReadonlySet<string>
  byChoice: ReadonlySet<string>
}

export const NO_OWNERSHIP: Ownership = {
  known: new Map(),
  byMention: new Set(),
  everByMention: new Set(),
  byChoice: new Set(),
}

/** Keeps the chosen items in step with the names in the text: a file that came with its name leaves with it. */
export function followMentions(
  before: Ownership,
  chosen: readonly WorkspaceSelectionItem[],
  names: ReadonlySet<string>,
): { ownership: Ownership; chosen: WorkspaceSelectionItem[] } {
  const known = new Map(
    mergeSelectedItems([...before.known.values()], chosen).map((item) => [pathOf(item), item]),
  )
  const paths = chosen.map(pathOf)
  const byMention = new Set(
    [...before.byMention, ...paths].filter((path) => isNamed(known.get(path)!, names)),
  )
  const byChoice = new Set(
    paths.filter(
      (path) => before.byChoice.has(path) || (!byMention.has(path) && !before.everByMention.has(path)),
    ),
  )
  const kept = new Set([...paths.filter((path) => byMention.has(path) || byChoice.has(path)), ...byMention])
  const everByMention = new Set([...before.everByMention, ...byMention])
  return {
    ownership: { known, byMention, everByMention, byChoice },
    chosen: [...kept].map((path) => known.get(path)!),
  }
}

export function isNamed(item: WorkspaceSelectionItem, names: ReadonlySet<string>): boolean {
  return names.has(pathOf(item)) || (typeof item !== "string" && names.has(item.relativePath ?? ""))
}
