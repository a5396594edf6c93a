const REASONING_TAG = /<\s*\/?\s*think(?:ing)?\s*>/i
const REASONING_BLOCKS = [
  /<\s*think\s*>.*?<\s*\/\s*think\s*>/gis,
  /<\s*thinking\s*>.*?<\s*\/\s*thinking\s*>/gis,
  // The start of the block may have been cut off.
  /^.*?<\s*\/\s*think(?:ing)?\s*>/is,
  /<\s*\/?\s*think(?:ing)?\s*>/gi,
]

const SKILL_SUGGESTION = /\[SKILL_SUGGEST\]/i
const SKILL_BLOCK = /\[SKILL_SUGGEST\].*?\[\/SKILL_SUGGEST\]/gis

const EMPTY_LINES = /\n{3,}/g

export function hasReasoningTags(text: string): boolean {
  return REASONING_TAG.test(text)
}

/** An answer without what the model wrote for itself. */
export function stripReasoningTags(text: string): string {
  if (!hasReasoningTags(text)) return text
  return REASONING_BLOCKS.reduce((left, block) => left.replace(block, ""), text).replace(EMPTY_LINES, "\n\n")
}

export function hasSkillSuggestion(text: string): boolean {
  return SKILL_SUGGESTION.test(text)
}

export function stripSkillSuggestions(text: string): string {
  return text.replace(SKILL_BLOCK, "").replace(EMPTY_LINES, "\n\n").trim()
}
