import { authFetch } from "../access/authFetch.ts"
import { backendBaseUrl } from "../access/backendBaseUrl.ts"
import { conversation } from "../bridge/ipcBridge.ts"
import { dispatchWindowEvent } from "../state/windowEvents.ts"
import { createProjectSetsCache } from "./projectSets.ts"

export const projectSetsCache = createProjectSetsCache((query) =>
  authFetch(`${backendBaseUrl}/api/moex/projects${query}`),
)

/** Says that a project was created, changed or deleted. */
export function notifyProjectsChanged(): void {
  dispatchWindowEvent("orvel:projets-changes")
}

/** The same, for a change that may show or hide conversations. */
export function refreshProjectsEverywhere(): void {
  notifyProjectsChanged()
  projectSetsCache.drop()
  conversation.listChanged.emit({ conversationId: "", action: "updated" })
}
