/*
 * Rebuilds the rows of a stored message in a fixed order: its tools as one group, its text, then
 * its warnings. Parts that are empty make no row, so a message may give none at all. The tools
 * come from the journal, with the work plan added as a last tool, and each journal entry gets a
 * status from its result or, without one, from the state of the whole message.
 */
import { ASK_USER_INTERRUPT } from "#common/conversation/runEvents.ts"
import type { StoredMessage, ToolEntry } from "#common/conversation/storedConversation.ts"
import { noticeMessageId, toolCallId, toolGroupId } from "../stream/answerIds.ts"
import { parseJsonObject, valueAsText } from "../stream/plainRecords.ts"
import type { ToolItem } from "../stream/toolItems.ts"
import { toolResultDisplay } from "../stream/toolResultDisplay.ts"
import { cancelOpenItems, normaliseTodoItems, workPlanItem } from "../stream/workPlan.ts"
import type { NoticeMessage, UiMessage } from "./uiMessage.ts"

/** The rows of one stored message, named as those of the live answer were. */
export function storedMessageToChat(stored: StoredMessage, conversationId: string): UiMessage[] {
  const { id, role, contentText, createdAt } = stored
  // Without a creation date the field is left out, not set to undefined.
  const common = {
    conversation_id: conversationId,
    status: "finish" as const,
    ...(createdAt && { createdAt: Date.parse(createdAt) }),
  }
  const rows: UiMessage[] = []
  const tools = storedMessageToolCalls(stored)
  if (tools.length > 0) {
    const name = toolGroupId(id)
    rows.push({ ...common, id: name, msg_id: name, type: "tool_group", position: "left", content: tools })
  }
  if (contentText) {
    const position = role === "user" ? "right" : "left"
    rows.push({ ...common, id, msg_id: id, type: "text", position, content: { content: contentText } })
  }
  // Numbers are given after blank warnings were dropped, so they run without gaps from 0.
  for (const [n, content] of storedWarnings(stored).entries()) {
    const name = noticeMessageId(id, n)
    rows.push({ ...common, id: name, msg_id: name, type: "tips", position: "center", content })
  }
  return rows
}

function storedWarnings({ contentJson }: StoredMessage): NoticeMessage["content"][] {
  // Levels other than "error" are shown as warnings.
  return (contentJson?.avertissements ?? [])
    .map(({ level, message }) => ({
      content: message.trim(),
      type: level === "error" ? level : ("warning" as const),
    }))
    .filter(({ content }) => content !== "")
}

function storedMessageToolCalls(stored: StoredMessage): ToolItem[] {
  const { id, aborted, contentJson } = stored
  const { toolJournal = [], planTravail } = contentJson ?? {}
  // An entry without a call id is named by its place, the first being "sans-id-1". The name is the
  // same at each reading as long as the journal keeps its order.
  const tools = toolJournal.map((entry, position) => ({
    callId: toolCallId(id, entry.callId || `sans-id-${position + 1}`),
    name: entry.titre || "Traitement",
    toolName: entry.name,
    description: entry.detailAppel,
    args: entry.args,
    ...outcomeOf(entry, stored),
  }))
  if (!planTravail) return tools
  const todos = normaliseTodoItems(planTravail)
  const plan = workPlanItem(aborted ? cancelOpenItems(todos) : todos)
  // The callId comes after the spread so that it overrides one brought by the plan item, tying it
  // to this message.
  return [...tools, { ...plan, callId: toolCallId(id, "todo") }]
}

/**
 * The order of the checks matters: a recorded result counts even in an aborted message, and
 * abortion is tested before mode, so an interrupted call is not shown as running.
 */
function outcomeOf(
  { name, result, detailResultat }: ToolEntry,
  { aborted, mode }: StoredMessage,
): Pick<ToolItem, "status" | "resultDisplay" | "detailTechnique"> {
  const question = name === "ask_user" ? parseJsonObject(result) : undefined
  // A question stays an object instead of becoming display text, because pendingAskUserQuestions
  // reads its marker and payload. Its "Success" status also lets it through there.
  if (question?.__type === ASK_USER_INTERRUPT) return { status: "Success", resultDisplay: question }
  if (result !== undefined) return toolResultDisplay(valueAsText(result), detailResultat)
  if (aborted) return { status: "Canceled", resultDisplay: "Étape interrompue." }
  return mode === "streaming"
    ? { status: "Executing", resultDisplay: "En cours au dernier enregistrement." }
    : { status: "Unavailable", resultDisplay: "Résultat non consigné." }
}
