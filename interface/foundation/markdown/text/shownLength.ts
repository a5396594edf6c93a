import type { MarkdownToken } from "./markdownSyntax.ts"

/** How many characters of a piece of the text are shown, its marks left out. */
export function shownLength(token: MarkdownToken): number {
  switch (token.type) {
    case "list":
      return total(token.items)
    case "table":
      return total([token.header, ...token.rows].flat())
    case "image":
    case "def":
      return 0
    default:
      if ("tokens" in token && token.tokens) return total([{ tokens: token.tokens }])
      return "text" in token ? token.text.length : 0
  }
}

function total(holders: readonly { tokens: unknown[] }[]): number {
  let length = 0
  for (const { tokens } of holders)
    for (const token of tokens as MarkdownToken[]) length += shownLength(token)
  return length
}
