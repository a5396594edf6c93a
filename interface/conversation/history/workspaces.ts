/*
 * Reads and records workspace state in local storage, and derives from a path the name a workspace
 * is shown under. Stored values of an unexpected shape read as empty, so callers need no check for
 * a first visit. Unfolded workspaces are only read and announced here.
 */
import type { TFunction } from "i18next"
import { lastSegment } from "#interface/foundation/files/filePaths.ts"
import { WORKSPACE_TIMES_KEY } from "#interface/foundation/state/storageKeys.ts"
import { dispatchWindowEvent } from "#interface/foundation/state/windowEvents.ts"
import { localStore } from "#interface/foundation/storage/safeStorage.ts"
import { asPlainObject } from "../stream/plainRecords.ts"

/** The workspaces whose conversations are unfolded in the history; the list writes it, then notifies. */
export const WORKSPACE_EXPANSION_KEY = "orvel_workspace_expansion"

/** The workspace of a conversation made without one. */
const DEMO_WORKSPACE = "/tmp/orvel-demo"

const SHORT_DATE = new Intl.DateTimeFormat("fr-FR")

/** When each workspace was last used, in milliseconds. */
export function workspaceTimes(): Record<string, unknown> {
  return asPlainObject(localStore.getJson(WORKSPACE_TIMES_KEY)) ?? {}
}

/**
 * Writes the whole record back with one entry replaced, so the other workspaces keep their times.
 * A failed write is logged and not thrown.
 */
export function recordWorkspaceTime(workspace: string): void {
  if (!localStore.setJson(WORKSPACE_TIMES_KEY, { ...workspaceTimes(), [workspace]: Date.now() }))
    console.error("[WorkspaceHistory] Failed to update workspace time:", workspace)
}

export function readExpandedWorkspaces(): string[] {
  const stored = localStore.getJson(WORKSPACE_EXPANSION_KEY)
  return Array.isArray(stored) ? stored : []
}

export function notifyExpandedWorkspaces(expandedWorkspaces: string[]): void {
  dispatchWindowEvent("orvel:workspace-expansion-changed", { expandedWorkspaces })
}

export function isTemporaryWorkspace(path: string): boolean {
  // Besides the demo folder, a last segment ending in `-temp-` and digits counts, in upper or
  // lower case.
  return path === DEMO_WORKSPACE || /-temp-\d+$/i.test(lastSegment(path))
}

export function workspaceDisplayName(path: string, translate?: TFunction): string {
  const name = lastSegment(path)
  if (!isTemporaryWorkspace(path)) return name
  // The demo folder has no such ending: `time` stays undefined and the general name below is used.
  const [, time] = /-temp-(\d+)$/i.exec(name) ?? []
  // The digits are read as milliseconds since 1970: `-temp-1700000000000` gives 14/11/2023 in UTC.
  if (time) return `Temporary Session (${SHORT_DATE.format(Number(time))})`
  return translate ? translate("conversation.workspace.temporarySpace") : "Temporary Session"
}
