const MOST_KEPT = 200

/** The code blocks that the user opened or closed, the oldest choice first: a message that scrolled away finds its own. */
const choices = new Map<string, boolean>()

export function codeBlockStateKey(language: string, lines: readonly string[]): string {
  return `${language}:${lines.length}:${lines.slice(0, 3).join("\n")}`
}

export function isCodeBlockExpanded(key: string): boolean {
  return choices.get(key) ?? false
}

export function keepCodeBlockState(key: string, isExpanded: boolean): void {
  if (!choices.has(key) && choices.size >= MOST_KEPT) choices.delete(choices.keys().next().value!)
  choices.set(key, isExpanded)
}

/** The block of an answer still being written changes its key with each line. */
export function moveCodeBlockState(from: string, to: string): void {
  const isExpanded = choices.get(from)
  if (isExpanded === undefined) return
  choices.delete(from)
  keepCodeBlockState(to, isExpanded)
}
