import useSWRImmutable from "swr/immutable"
import { ipcBridge } from "../bridge/ipcBridge.ts"

/** Where the settings write the user's choice, for every screen to follow at once. */
export const AUTO_PREVIEW_OFFICE_FILES_KEY = "system.autoPreviewOfficeFiles"

/** Whether the Office files that the agent produces open by themselves; yes until the user says otherwise. */
export function useAutoPreviewOfficeFilesEnabled(): boolean {
  const { data = true } = useSWRImmutable(AUTO_PREVIEW_OFFICE_FILES_KEY, () =>
    ipcBridge.systemSettings.getAutoPreviewOfficeFiles.invoke(),
  )
  return data
}

const TOOL_MESSAGES = ["tool_group", "tool_call", "acp_tool_call", "codex_tool_call"]

/** Whether an event of a run comes from a tool, which may have written a document. */
export function isToolMessage({ type }: { type: string }): boolean {
  return TOOL_MESSAGES.includes(type)
}

export function notYetSeen<Item>(items: readonly Item[], seen: ReadonlySet<Item>): Item[] {
  return items.filter((item) => !seen.has(item))
}
