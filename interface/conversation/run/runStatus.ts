/*
 * Holds a status line and a token count for each conversation and gives them to React through
 * hooks. followRun feeds them: it listens to the response stream, keeps the events of its own
 * conversation and turns them into a line, a narration, an incident or a count. Counts are also
 * written to the conversation's record, which serves when the store has none; status lines are
 * not.
 */
import { useMemo, useSyncExternalStore } from "react"
import type { ResponseStreamEvent } from "#interface/foundation/bridge/channelRecords.ts"
import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import { localConversations } from "#interface/foundation/conversations/localConversations.ts"
import {
  runState,
  setRunIncident,
  setRunNarration,
  subscribeRunState,
  type RunState,
} from "#interface/foundation/conversations/runState.ts"
import { createPageStore } from "#interface/foundation/state/pageStore.ts"
import { analysisInProgressLabel, runStatusLine, type StatusLine } from "../stream/statusLine.ts"
import type { ToolItem } from "../stream/toolItems.ts"

const lines = createPageStore<Readonly<Record<string, StatusLine | undefined>>>({})
/** Tokens that the last turn of each conversation took. */
const usages = createPageStore<Readonly<Record<string, number | undefined>>>({})

/** Whether the agent works on the conversation, since when, and what went wrong last. */
export function useRunState(conversationId: string): RunState {
  return useSyncExternalStore(subscribeRunState, () => runState(conversationId))
}

/** What the agent is doing; nothing when it is idle or has not said it yet. */
export function useStatusLine(conversationId: string): StatusLine | undefined {
  return useSyncExternalStore(lines.subscribe, () => lines.get()[conversationId])
}

export function useTokenUsage(conversationId: string): number | undefined {
  // Read again only when the id changes, as later counts come through the store. With 1200 in the
  // record and nothing in the store the hook gives 1200; after a turn of 1500 it gives 1500. A
  // count of 0 in the store also wins, since `??` passes over only null and undefined.
  const stored = useMemo(
    () => localConversations()[conversationId]?.extra.lastTokenUsage?.totalTokens,
    [conversationId],
  )
  return useSyncExternalStore(usages.subscribe, () => usages.get()[conversationId]) ?? stored
}

/** Takes from the events of a run what is said of the run itself, until the returned function is called. */
export function followRun(conversationId: string): () => void {
  const show = (line: StatusLine | undefined) =>
    lines.update((before) => ({ ...before, [conversationId]: line }))
  const stopListening = conversation.responseStream.on((event) => {
    // One stream carries the events of all conversations.
    if (event.conversation_id === conversationId) read(event)
  })
  return () => {
    // Listening ends before the line is cleared, so that a late event cannot put a line back.
    stopListening()
    show(undefined)
  }

  function read({ type, data }: ResponseStreamEvent): void {
    switch (type) {
      case "thought": {
        const line = data as StatusLine
        // The narration is kept apart from the line, because a tool event replaces the line and
        // needs the narration to build the next one.
        if (line.subject === analysisInProgressLabel && line.description)
          setRunNarration(conversationId, line.description)
        return show(line)
      }
      case "tool_group": {
        const tools = data as ToolItem[]
        // The first tool in list order counts: of two that are executing, only the earlier is
        // named.
        const named = (status: ToolItem["status"]) => tools.find((tool) => tool.status === status)?.name
        const { narration } = runState(conversationId)
        return show(
          runStatusLine({
            confirmation: named("Confirming"),
            outilActif: named("Executing"),
            fluxEnCours: true,
            narration,
          }),
        )
      }
      // Brings the count and leaves the line alone; it is `finish` that clears the line.
      case "finished": {
        const { usageMetadata } = data as { usageMetadata: { totalTokenCount: number } }
        return keepUsage(conversationId, usageMetadata.totalTokenCount)
      }
      case "finish":
        return show(undefined)
      case "error":
        if (typeof data === "string") setRunIncident(conversationId, data)
    }
  }
}

function keepUsage(conversationId: string, totalTokens: number): void {
  usages.update((before) => ({ ...before, [conversationId]: totalTokens }))
  // Only this key is sent, with `mergeExtra`, rather than a copy of the whole `extra` that might
  // be out of date.
  const updates = { extra: { lastTokenUsage: { totalTokens } } }
  void conversation.update.invoke({ id: conversationId, updates, mergeExtra: true })
}
