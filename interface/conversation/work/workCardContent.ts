import type { ToolMessage } from "../list/displayItems.ts"
import { asPlainObject } from "../stream/plainRecords.ts"
import type { WorkItem } from "../stream/toolItems.ts"
import type { ToolStep } from "./toolStep.ts"
import { toolStepOfAcpCall } from "./toolStepOfAcpCall.ts"
import { toolStepsOfGroup } from "./toolStepsOfGroup.ts"

/** The plan shows by itself, and what declares it is no work. */
const NOT_OPERATIONS = ["manage_tasks", "declarer_mission"]

export interface WorkCardContent {
  operations: ToolStep[]
  /** What the agent said it would do, with how far it is. */
  plan?: WorkItem[]
  /** Whether the agent said that it produced a document. */
  aPublie: boolean
}

export function workCardContentOf(messages: readonly ToolMessage[]): WorkCardContent {
  const content: WorkCardContent = { operations: [], aPublie: false }
  for (const message of messages) {
    if (message.type === "acp_tool_call") {
      const step = toolStepOfAcpCall(message)
      if (step) content.operations.push(step)
      continue
    }
    for (const { toolName, resultDisplay } of message.content) {
      const todos = asPlainObject(resultDisplay)?.todos
      if (toolName === "manage_tasks" && Array.isArray(todos)) content.plan = todos as WorkItem[]
      if (toolName === "publier_livrable") content.aPublie = true
    }
    const shown = message.content.filter(({ toolName }) => !NOT_OPERATIONS.includes(toolName))
    content.operations.push(...toolStepsOfGroup({ ...message, content: shown }))
  }
  return content
}
