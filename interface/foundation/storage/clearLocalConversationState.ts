import { stopEveryConversation } from "../conversations/conversationPlatforms.ts"
import { projectSetsCache } from "../projects/projectsChanged.ts"
import {
  ACTIVE_PROJECT_KEY,
  FIRST_MESSAGE_KEY_BEGINNING,
  LOCAL_CONVERSATIONS_KEY,
  OLD_PREVIEW_STATE_KEY,
  PREVIEW_ACTIVE_TAB_KEY,
  PREVIEW_TABS_KEY,
  QUEUED_COMMANDS_KEY_BEGINNING,
  RECENT_KEYWORDS_KEY,
  RECENT_PROJECTS_KEY,
  WORKING_FOLDERS_KEY,
  WORKSPACE_TIMES_KEY,
} from "../state/storageKeys.ts"
import { createSubscribers } from "../state/subscribers.ts"
import { localStore, sessionStore, type SafeStorage } from "./safeStorage.ts"

const USER_KEYS = [
  WORKING_FOLDERS_KEY,
  WORKSPACE_TIMES_KEY,
  RECENT_KEYWORDS_KEY,
  PREVIEW_TABS_KEY,
  PREVIEW_ACTIVE_TAB_KEY,
  OLD_PREVIEW_STATE_KEY,
  "orvel_cron_unread",
  "journal:operation",
  "offres:operation",
  "planning:operation",
]
const USER_KEY_BEGINNINGS = ["workspace-preference-", "brouillon-notes-rl:", "carnet-rl:"]
// A negotiation draft lies in the window's own storage, the phase of the punch list in the shared one.
const USER_KEY_BEGINNINGS_ANYWHERE = [
  "reserves:phase:",
  "orvel:negociation:",
  QUEUED_COMMANDS_KEY_BEGINNING,
  FIRST_MESSAGE_KEY_BEGINNING,
]

function removeKeysBeginning(storage: SafeStorage, beginnings: readonly string[]): void {
  for (const key of storage.keys()) {
    if (beginnings.some((beginning) => key.startsWith(beginning))) storage.set(key, null)
  }
}

/** What a user leaves in the browser and the next one must not find. Values kept under their owner's name stay. */
export function clearSessionStores(
  local: SafeStorage = localStore,
  session: SafeStorage = sessionStore,
): void {
  for (const key of USER_KEYS) local.set(key, null)
  removeKeysBeginning(local, [...USER_KEY_BEGINNINGS, ...USER_KEY_BEGINNINGS_ANYWHERE])
  session.set(RECENT_PROJECTS_KEY, null)
  removeKeysBeginning(session, USER_KEY_BEGINNINGS_ANYWHERE)
}

const clearings = createSubscribers()

/** For stores of the page that would otherwise write again what was just removed. */
export const onLocalStateCleared = clearings.subscribe

/** Run at every sign-out. */
export function clearLocalConversationState(): void {
  stopEveryConversation()
  localStore.set(LOCAL_CONVERSATIONS_KEY, null)
  sessionStore.set(ACTIVE_PROJECT_KEY, null)
  clearSessionStores()
  projectSetsCache.drop()
  clearings.notify()
}
