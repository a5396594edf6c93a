import { stripReasoningTags, stripSkillSuggestions } from "../../messages/answerText.ts"
import type { UiMessage } from "../../messages/uiMessage.ts"

/** The newest thing that the agent said, as the user reads it. */
export function lastAnswer(list: readonly UiMessage[]): string | undefined {
  for (const message of list.toReversed()) {
    if (message.type !== "text" || message.position !== "left" || message.hidden) continue
    const text = stripSkillSuggestions(stripReasoningTags(message.content.content))
    if (text) return text
  }
  return undefined
}
