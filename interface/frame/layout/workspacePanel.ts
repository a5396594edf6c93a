/*
 * Sends the workspace panel's requests and reports as window events, so senders need no reference
 * to their listeners; TitleBar follows the state event.
 */
import { dispatchWindowEvent } from "#interface/foundation/state/windowEvents.ts"

export function toggleWorkspacePanel(): void {
  dispatchWindowEvent("orvel-workspace-toggle")
}

export function setWorkspacePanelCollapsed(collapsed: boolean): void {
  dispatchWindowEvent("orvel-workspace-state", { collapsed })
}

export function setWorkspaceHasFiles(hasFiles: boolean, conversationId: string): void {
  dispatchWindowEvent("orvel-workspace-has-files", { hasFiles, conversationId })
}
