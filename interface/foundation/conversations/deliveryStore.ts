/*
 * Holds in memory, for the life of the page, the state of each delivery, the run each conversation
 * shows and how restoring and synchronising went. Setters change a map and then notify the
 * subscribers, who read the new state through the getters. Two origins compete throughout: a
 * restored entry may fill a gap or replace another restored one, but does not displace what this
 * window made. The remembered folders stand apart and notify nobody.
 */
import type { DeliveryRoot } from "#common/desktop/orvelDesktop.ts"
import { createSubscribers } from "../state/subscribers.ts"
import type { DeliveryState } from "./deliveries.ts"

type Origin = NonNullable<DeliveryState["origine"]>

export type DeliveryStatus = { phase: "en-cours" } | { phase: "ok" } | { phase: "echec"; raison: string }

const deliveries = new Map<string, DeliveryState>()
/**
 * Keyed by conversation, as `restoreStatuses` is; `syncStatuses` is keyed by conversation and run,
 * so a new run does not inherit the status of the one before.
 */
const runs = new Map<string, { runId: string; origine: Origin }>()
const restoreStatuses = new Map<string, DeliveryStatus>()
const syncStatuses = new Map<string, DeliveryStatus>()
const rememberedRoots = new Map<string, string>()
const { subscribe, notify } = createSubscribers()

export const subscribeDeliveries = subscribe

function pairKey(first: string, second: string): string {
  // JSON keeps the two parts apart whatever they contain: ("a", "b,c") and ("a,b", "c") give
  // different keys, which plain joining with a comma would not.
  return JSON.stringify([first, second])
}

/** What this window did outlives what it reads back from the backend's records. */
export function setDelivery(state: DeliveryState): void {
  const { projectId, deliverableId } = state
  if (!projectId || !deliverableId) return
  const before = getDelivery(projectId, deliverableId)
  // An absent `origine` counts as this window's own, so the test is against "restauration" and not
  // for "tentative".
  if (state.origine === "restauration" && before && before.origine !== "restauration") return
  deliveries.set(pairKey(projectId, deliverableId), state)
  notify()
}

export function getDelivery(projectId: string, deliverableId: string): DeliveryState | undefined {
  return deliveries.get(pairKey(projectId, deliverableId))
}

export function deliveriesOf(wanted: {
  projectId: string
  conversationId: string
  runId?: string
}): DeliveryState[] {
  // An absent or empty `runId` selects every run of the conversation. The array is new, but its
  // states are the stored objects and must not be changed in place.
  return [...deliveries.values()].filter(
    (state) =>
      state.projectId === wanted.projectId &&
      state.conversationId === wanted.conversationId &&
      (!wanted.runId || state.runId === wanted.runId),
  )
}

/** The run whose deliveries the conversation shows. */
export function deliveryRunOf(conversationId: string): string | undefined {
  return runs.get(conversationId)?.runId
}

export function setDeliveryRun(conversationId: string, runId: string, origine: Origin = "tentative"): void {
  if (!conversationId || !runId) return
  const before = runs.get(conversationId)
  if (origine === "restauration" && before && before.origine !== "restauration") return
  // The same run with a new origin still goes through: a restored run that becomes a "tentative"
  // must stop showing the restoration's status.
  if (before?.runId === runId && before.origine === origine) return
  runs.set(conversationId, { runId, origine })
  notify()
}

export function setRestoreStatus(conversationId: string, status: DeliveryStatus): void {
  const before = restoreStatuses.get(conversationId)
  // A repeated failure is stored and told again, since its reason may differ; the other phases
  // carry nothing more than their name.
  if (before?.phase === status.phase && status.phase !== "echec") return
  restoreStatuses.set(conversationId, status)
  notify()
}

export function setRunSyncStatus(
  { conversationId, runId }: { conversationId: string; runId: string },
  status: DeliveryStatus,
): void {
  if (!conversationId || !runId) return
  syncStatuses.set(pairKey(conversationId, runId), status)
  // The run synchronised last becomes the one shown, even over a restored run.
  runs.set(conversationId, { runId, origine: "tentative" })
  notify()
}

/** What keeps the conversation's documents from being all accounted for; nothing when all is well. */
export function deliverySyncStatus(conversationId: string): DeliveryStatus | undefined {
  const run = runs.get(conversationId)
  // The restoration matters only while no run of this window has taken over. Past it, the status
  // of the current run decides, and "ok" is answered as nothing.
  const restored = run?.origine === "tentative" ? undefined : restoreStatuses.get(conversationId)
  if (restored && restored.phase !== "ok") return restored
  const synchronised = run && syncStatuses.get(pairKey(conversationId, run.runId))
  return synchronised?.phase === "ok" ? undefined : synchronised
}

/** The folder the user chose last for this project, so that the next documents go there without asking. */
export function rememberRoot(projectId: string, label: string): void {
  rememberedRoots.set(projectId, label)
}

export function rememberedRootToken(projectId: string, offered: readonly DeliveryRoot[]): string | undefined {
  // Only the label is remembered; the token comes from the roots offered now. A label that is no
  // longer among them gives undefined.
  return offered.find(({ libelle }) => libelle === rememberedRoots.get(projectId))?.jeton
}
