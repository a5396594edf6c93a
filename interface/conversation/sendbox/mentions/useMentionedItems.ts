/*
 * Reads the names after at signs in the text and keeps the chosen items in step with them. A
 * change of the text or of the choice runs `followMentions` over the ownership held in a ref, and
 * `onChange` is called only if the paths or their order differ. Appended files and `remove` edit
 * the same ref, so the next run takes them into account.
 */
import { useEffect, useEffectEvent, useMemo, useRef } from "react"
import { subscribeEventBus } from "#interface/foundation/state/eventBus.ts"
import { parseMentions } from "./parseMentions.ts"
import {
  followMentions,
  isNamed,
  mergeSelectedItems,
  NO_OWNERSHIP,
  pathOf,
  type WorkspaceSelectionItem,
} from "./selectedItems.ts"

interface MentionedItems {
  text: string
  chosen: readonly WorkspaceSelectionItem[]
  onChange(chosen: WorkspaceSelectionItem[]): void
}

/** Ties the files that the text names to those chosen for the message. */
export function useMentionedItems({ text, chosen, onChange }: MentionedItems) {
  const mentions = useMemo(() => parseMentions(text), [text])
  const names = useMemo(() => new Set(mentions.map(({ query }) => query)), [mentions])
  const ownership = useRef(NO_OWNERSHIP)

  const follow = useEffectEvent(() => {
    const next = followMentions(ownership.current, chosen, names)
    ownership.current = next.ownership
    // Paths are compared because `followMentions` builds a new array each time; reporting it
    // regardless could set the effect off again through `chosen`.
    if (
      next.chosen.length !== chosen.length ||
      next.chosen.some((item, i) => pathOf(item) !== pathOf(chosen[i]!))
    )
      onChange(next.chosen)
  })
  useEffect(() => follow(), [names, chosen])

  useEffect(
    () =>
      // Added from the workspace, a file stays whatever the text says.
      subscribeEventBus("orvel.selected.file.append", (items) => {
        // A path that once came by its name is refused later unless `byChoice` holds it, so the
        // append is recorded there.
        const { known, byChoice, ...others } = ownership.current
        const merged = mergeSelectedItems([...known.values()], items)
        ownership.current = {
          ...others,
          known: new Map(merged.map((item) => [pathOf(item), item])),
          byChoice: new Set([...byChoice, ...items.map(pathOf)]),
        }
      }),
    [],
  )

  return {
    mentions,
    /** The chosen files that no name in the text shows already. */
    unnamed: chosen.filter((item) => (typeof item === "string" || item.isFile) && !isNamed(item, names)),
    remove(item: WorkspaceSelectionItem): void {
      const { byChoice, ...others } = ownership.current
      const left = new Set(byChoice)
      left.delete(pathOf(item))
      ownership.current = { ...others, byChoice: left }
      // Compares by identity, so `item` must be the very entry of `chosen`, as those in `unnamed`
      // are.
      onChange(chosen.filter((other) => other !== item))
    },
  }
}
