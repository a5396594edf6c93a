/*
 * Splits the user's own conversations into a pinned list and a timeline where those of one chosen
 * folder form a single item. groupHistory filters first, then hands what is neither pinned nor
 * tied to a cron job to groupByWorkspace, which sorts folders and lone conversations together by
 * time. Sorting touches only arrays made here, so the callers' lists keep their order.
 */
import type { TFunction } from "i18next"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import { sortOrderOf } from "./sortOrders.ts"
import { workspaceDisplayName, workspaceTimes } from "./workspaces.ts"

export interface WorkspaceGroup {
  workspace: string
  displayName: string
  conversations: LocalConversation[]
}

/**
 * Both kinds carry a time, so that folders and lone conversations can be sorted in one list.
 */
export type TimelineItem =
  | { type: "conversation"; time: number; conversation: LocalConversation }
  | { type: "workspace"; time: number; workspaceGroup: WorkspaceGroup }

export interface TimelineSection {
  timeline: string
  items: TimelineItem[]
}

export interface HistoryGroups {
  pinnedConversations: LocalConversation[]
  timelineSections: TimelineSection[]
}

export function isPinned({ extra }: LocalConversation): boolean {
  return extra.pinned === true
}

export function groupHistory(
  conversations: readonly LocalConversation[],
  translate: TFunction,
): HistoryGroups {
  // Team conversations are dropped before the split, so even a pinned one appears in neither list.
  const own = conversations.filter(({ extra }) => !extra.teamId)
  return {
    pinnedConversations: own.filter(isPinned).sort(comparePinned),
    timelineSections: groupByWorkspace(
      own.filter((conversation) => !isPinned(conversation) && !conversation.extra.cronJobId),
      translate,
    ),
  }
}

/** Those the user placed come first, in his order; then the last pinned. */
function comparePinned(one: LocalConversation, other: LocalConversation): number {
  const [first, second] = [sortOrderOf(one), sortOrderOf(other)]
  if (first !== undefined && second !== undefined) return first - second
  // Just one has an order: 1 sends the first behind when it is the one without.
  if (first !== undefined || second !== undefined) return first === undefined ? 1 : -1
  return (other.extra.pinnedAt ?? 0) - (one.extra.pinnedAt ?? 0)
}

/** The newest first; the conversations of one workspace stand together. */
export function groupByWorkspace(
  conversations: readonly LocalConversation[],
  translate: TFunction,
): TimelineSection[] {
  // A workspace counts only if customWorkspace is true and its path is not empty; otherwise the
  // conversation stands alone.
  const workspaceOf = ({ extra }: LocalConversation) =>
    (extra.customWorkspace === true && extra.workspace) || undefined
  const times = workspaceTimes()
  const groups = Map.groupBy(
    conversations.filter((conversation) => workspaceOf(conversation) !== undefined),
    (conversation) => workspaceOf(conversation)!,
  )
  const items: TimelineItem[] = [
    ...[...groups].map(([workspace, members]): TimelineItem => {
      // A group has at least one member, so sorted[0] below exists and is the newest. The folder
      // takes the later of that time and its own recorded one, or 0 if none was recorded.
      const sorted = members.sort((one, other) => timeOf(other) - timeOf(one))
      return {
        type: "workspace",
        time: Math.max(timeOf(sorted[0]!), Number(times[workspace]) || 0),
        workspaceGroup: { workspace, displayName: workspaceDisplayName(workspace), conversations: sorted },
      }
    }),
    ...conversations
      .filter((conversation) => workspaceOf(conversation) === undefined)
      .map((conversation): TimelineItem => ({
        type: "conversation",
        time: timeOf(conversation),
        conversation,
      })),
  ]
  if (items.length === 0) return []
  items.sort((one, other) => other.time - one.time)
  return [{ timeline: translate("conversation.history.recents"), items }]
}

function timeOf({ modifyTime, createTime }: LocalConversation): number {
  // A modifyTime of 0 also falls back to createTime, which ?? would not do.
  return modifyTime || createTime || 0
}
