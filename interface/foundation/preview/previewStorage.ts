/*
 * Keeps the preview tabs in local storage between visits and reads them back with checks, since
 * what is stored may have any shape. The same test of type and size applies on writing and on
 * reading. Tabs and active id have separate keys, so either can be written alone; an older key
 * holding both is read as a fallback.
 */
import { OLD_PREVIEW_STATE_KEY, PREVIEW_ACTIVE_TAB_KEY, PREVIEW_TABS_KEY } from "../state/storageKeys.ts"
import { localStore } from "../storage/safeStorage.ts"
import { withContents, type PreviewTab, type PreviewTabs } from "./previewTabs.ts"

const PERSISTED_TYPES: readonly string[] = ["markdown", "html", "code", "diff"]
/**
 * Counted in characters of the string, not bytes; exactly 80,000 is still kept.
 */
const LONGEST_PERSISTED_CONTENT = 80_000

function isPersisted({ contentType, content }: Pick<PreviewTab, "contentType" | "content">): boolean {
  return PERSISTED_TYPES.includes(contentType) && content.length <= LONGEST_PERSISTED_CONTENT
}

function restored(stored: unknown): PreviewTab[] {
  if (!Array.isArray(stored)) return []
  // An entry that is null, incomplete or too long yields an empty list, so it disappears without
  // losing the others.
  return stored.flatMap((entry: Partial<PreviewTab> | null) => {
    const { id, title, content, contentType, originalContent, metadata } = entry ?? {}
    if (
      typeof id !== "string" ||
      typeof title !== "string" ||
      typeof content !== "string" ||
      typeof contentType !== "string" ||
      !isPersisted({ contentType, content })
    ) {
      return []
    }
    // Without a stored original the content stands in for it, and the tab comes back clean.
    // `withContents` works out `isDirty` anew instead of relying on a stored value.
    const original = typeof originalContent === "string" ? originalContent : content
    return [
      withContents(
        { id, title, contentType, metadata, content, originalContent: original },
        content,
        original,
      ),
    ]
  })
}

/** The tabs of the last visit, with what was typed and not yet saved. */
export function readPreviewTabs(): PreviewTabs {
  const older = localStore.getJson(OLD_PREVIEW_STATE_KEY) as Partial<PreviewTabs> | undefined
  const recent = restored(localStore.getJson(PREVIEW_TABS_KEY))
  const tabs = recent.length > 0 ? recent : restored(older?.tabs)
  const active = localStore.get(PREVIEW_ACTIVE_TAB_KEY) ?? older?.activeTabId
  // The active tab may be one that was not kept, such as an image; the first tab then takes its
  // place, or null if there is none.
  const activeTabId = tabs.some((tab) => tab.id === active) ? active! : (tabs[0]?.id ?? null)
  return { tabs, activeTabId }
}

export function savePreviewTabs(tabs: readonly PreviewTab[]): void {
  localStore.setJson(PREVIEW_TABS_KEY, tabs.filter(isPersisted))
  // `readPreviewTabs` turns to the old key when the recent list is empty, so old tabs left there
  // would reappear after the user closed everything.
  localStore.set(OLD_PREVIEW_STATE_KEY, null)
}

export function saveActivePreviewTab(id: string | null): void {
  localStore.set(PREVIEW_ACTIVE_TAB_KEY, id)
}
