/*
 * Finds the questions still open by walking the rows from the newest back. The walk ends with
 * nothing at the first user text, since whatever was asked before it has been answered; hidden
 * rows and rows without tools are skipped. The raw result of a tool is checked field by field
 * before it is handed on as questions.
 */
import { ASK_USER_INTERRUPT, type AskUserQuestion } from "#common/conversation/runEvents.ts"
import { asPlainObject, plainObjectList } from "../stream/plainRecords.ts"
import type { ToolItem } from "../stream/toolItems.ts"
import { isUserText, type UiMessage } from "./uiMessage.ts"

export interface PendingQuestion {
  key: string
  questions: AskUserQuestion[]
}

/** The questions that the agent waits for; the user's next message, whatever it says, answers them. */
export function pendingAskUserQuestions(list: readonly UiMessage[]): PendingQuestion | undefined {
  for (const message of list.toReversed()) {
    if (isUserText(message)) return undefined
    if (message.type !== "tool_group" || message.hidden) continue
    // Newest first here too: of several asking tools in one group, the last one wins.
    for (const tool of message.content.toReversed()) {
      const questions = questionsOf(tool)
      if (questions) return { key: tool.callId, questions }
    }
  }
  return undefined
}

function questionsOf({ status, resultDisplay }: ToolItem): AskUserQuestion[] | undefined {
  const display = asPlainObject(resultDisplay)
  if (status === "Canceled" || status === "Error" || display?.__type !== ASK_USER_INTERRUPT) return undefined
  const questions = asPlainObject(display.payload)?.questions
  // One malformed question rejects the whole set. The length check is needed because every() is
  // true for an empty array. Mapping drops fields other than these three.
  return Array.isArray(questions) && questions.length > 0 && questions.every(isQuestion)
    ? questions.map(({ id, text, options }) => ({ id, text, options }))
    : undefined
}

function isQuestion(value: unknown): value is AskUserQuestion {
  const { id, text, options } = asPlainObject(value) ?? {}
  // The options that have a string label and a string value must number as many as the whole list,
  // so one bad option rejects the question.
  return (
    typeof id === "string" &&
    typeof text === "string" &&
    text.trim() !== "" &&
    Array.isArray(options) &&
    plainObjectList(options).filter(
      ({ label, value }) => typeof label === "string" && typeof value === "string",
    ).length === options.length
  )
}
