import { PLAN_STATUSES } from "#common/conversation/runEvents.ts"
import { plainObjectList } from "./plainRecords.ts"
import type { ToolItem, WorkItem } from "./toolItems.ts"

export function normaliseTodoItems(value: unknown): WorkItem[] {
  return plainObjectList(value)
    .map(({ content, description, status }) => ({
      description: [content, description].find((text) => typeof text === "string") ?? "",
      status: PLAN_STATUSES.find((known) => known === status) ?? "pending",
    }))
    .filter((item) => item.description !== "")
}

/** The work plan stands among the tools of an answer, under the key « todo ». */
export function workPlanItem(todos: WorkItem[]): Omit<ToolItem, "callId"> {
  return {
    name: "Plan de travail",
    toolName: "manage_tasks",
    status: "Success",
    resultDisplay: { todos },
  }
}

/** What a stopped agent had not finished, it will not do. */
export function cancelOpenItems(todos: WorkItem[]): WorkItem[] {
  return todos.map((item) =>
    item.status === "pending" || item.status === "in_progress" ? { ...item, status: "cancelled" } : item,
  )
}
