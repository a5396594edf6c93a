import { cleanStepTimerNotes, hasStepTimerNotes } from "../stream/answerNotes.ts"
import { hasSkillSuggestion, stripReasoningTags, stripSkillSuggestions } from "../messages/answerText.ts"

/** What a message says to its reader. */
export function readableText(text: string): string {
  const said = stripReasoningTags(text)
  const asked = hasSkillSuggestion(said) ? stripSkillSuggestions(said) : said
  return hasStepTimerNotes(asked) ? cleanStepTimerNotes(asked) : asked
}

/** A text that is a whole record or list of data; any other stays a text. */
export function parseJsonText(text: string): { json?: true; data: unknown } {
  if (!/^\s*[[{]/.test(text)) return { data: text }
  try {
    return { json: true, data: JSON.parse(text) }
  } catch {
    return { data: text }
  }
}

/** As a block of code of a markdown text. */
export function jsonBlock(data: unknown): string {
  return `\`\`\`json\n${JSON.stringify(data, null, 2)}\n\`\`\``
}
