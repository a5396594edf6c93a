/** Selections of isolated texts, which the document's own doesn't tell. */
interface RootWithSelection extends ShadowRoot {
  getSelection?: () => Selection | null
}

/** The text selected around an element, within the isolated roots that hold it too; nothing when it is blank. */
export function selectionOf(element: Node): Selection | undefined {
  const selections = [document.getSelection()]
  for (let root = element.getRootNode(); root instanceof ShadowRoot; root = root.host.getRootNode())
    selections.push((root as RootWithSelection).getSelection?.() ?? null)
  return (
    selections.find((selection) => selection && !selection.isCollapsed && selection.toString().trim()) ??
    undefined
  )
}

/** The row of the list that holds a node, out of the isolated root it may stand in. */
export function messageRowOf(node: Node | null): HTMLElement | undefined {
  for (let at = node; at; at = at.parentNode ?? (at instanceof ShadowRoot ? at.host : null))
    if (at instanceof HTMLElement && at.id.startsWith("message-")) return at
  return undefined
}
