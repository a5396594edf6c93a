/*
 * Converts a group of tool calls into ToolSteps, one for each call and in the same order. The
 * description serves twice: cut as the subject of the line, and whole as the input shown on
 * opening. Results come in several shapes, which resultDisplayText reduces to one text or to
 * nothing.
 */
import type { ToolGroupMessage } from "../messages/uiMessage.ts"
import { asPlainObject, plainObjectList } from "../stream/plainRecords.ts"
import type { ToolItem } from "../stream/toolItems.ts"
import type { StepStatus, ToolStep } from "./toolStep.ts"

const LONGEST_SUBJECT = 100

/**
 * Canceled and unavailable calls are shown as neutral, not as errors, and a call awaiting
 * confirmation counts as work in progress.
 */
const STATUSES: Record<ToolItem["status"], StepStatus> = {
  Success: "success",
  Error: "error",
  Canceled: "default",
  Unavailable: "default",
  Executing: "processing",
  Confirming: "processing",
  Pending: "processing",
}

/**
 * Statuses not listed here, such as pending, get the empty box "[ ]".
 */
const TODO_MARKS: Record<string, string> = {
  completed: "[✓]",
  in_progress: "[→]",
  cancelled: "[✗]",
  failed: "[✗]",
}

export function toolStepsOfGroup({ content }: ToolGroupMessage): ToolStep[] {
  return content.map(({ callId, name, description, status, resultDisplay, detailTechnique }) => ({
    key: callId,
    name,
    desc: description?.slice(0, LONGEST_SUBJECT) ?? "",
    status: STATUSES[status],
    input: description,
    output: resultDisplayText(resultDisplay),
    detailTechnique,
    repetitions: 1,
  }))
}

/** The result of an operation as a text; nothing when it is of another kind. */
export function resultDisplayText(display: ToolItem["resultDisplay"]): string | undefined {
  if (typeof display === "string") return display
  const { fileDiff, img_url, relative_path, todos } = asPlainObject(display) ?? {}
  // The order decides when several fields are present: a diff hides the path, and a path hides the
  // image address. The task list is used only when none of the three is a string.
  const text = [fileDiff, relative_path, img_url].find((value) => typeof value === "string")
  if (text !== undefined || !Array.isArray(todos)) return text
  return plainObjectList(todos)
    .map(({ status, description }) => `${TODO_MARKS[String(status)] ?? "[ ]"} ${String(description)}`)
    .join("\n")
}
