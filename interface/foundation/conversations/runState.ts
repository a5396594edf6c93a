/*
 * Keeps, for each conversation, whether the assistant is running, since when, and what it says or
 * what went wrong. The setters compute a new state from the current one and hand it to `replace`,
 * which stores it before notifying, so that a subscriber reads the new state. Calls that would
 * change nothing stop before that and wake nobody.
 */
import { createSubscribers } from "../state/subscribers.ts"

/** Where the assistant stands in one conversation. */
export interface RunState {
  enCours: boolean
  debut?: number
  fin?: number
  /** The sentence shown while the agent works. */
  narration?: string
  /** What went wrong in the last run. */
  incident?: string
}

/**
 * One frozen object serves every unknown conversation, so repeated reads give the same reference
 * and a comparison by identity sees no change.
 */
const IDLE: RunState = Object.freeze({ enCours: false })
const states = new Map<string, RunState>()
const { subscribe, notify } = createSubscribers()

export const subscribeRunState = subscribe

export function runState(conversationId: string): RunState {
  return states.get(conversationId) ?? IDLE
}

export function isRunning(conversationId: string): boolean {
  return runState(conversationId).enCours
}

export function runningConversations(): string[] {
  // The spread makes a new array of entries, so the result does not follow later changes.
  return [...states].filter(([, { enCours }]) => enCours).map(([id]) => id)
}

/**
 * States are replaced and not edited in place: a reader holding the old object can tell by
 * reference that something changed.
 */
function replace(conversationId: string, state: RunState): void {
  states.set(conversationId, state)
  notify()
}

export function setRunning(conversationId: string, running: boolean, time = Date.now()): void {
  const before = runState(conversationId)
  // Starting twice keeps the first `debut`, and ending a conversation that is not running creates
  // no entry.
  if (!conversationId || before.enCours === running) return
  const { narration: _, ...ended } = before
  // A start begins afresh, dropping `fin` and `incident`. An end at 300 of a run begun at 100
  // keeps `debut: 100` and any incident, adds `fin: 300` and loses the narration.
  replace(conversationId, running ? { enCours: true, debut: time } : { ...ended, enCours: false, fin: time })
}

export function setRunNarration(conversationId: string, narration: string): void {
  const before = runState(conversationId)
  // Narration outside a run is dropped, so a late sentence cannot reappear after the end.
  if (before.enCours && before.narration !== narration) replace(conversationId, { ...before, narration })
}

export function setRunIncident(conversationId: string, incident: string): void {
  const before = runState(conversationId)
  // An empty incident is ignored rather than clearing the old one; the next start clears it. An
  // incident may be set when nothing runs.
  if (!conversationId || !incident || before.incident === incident) return
  replace(conversationId, { ...before, incident })
}
