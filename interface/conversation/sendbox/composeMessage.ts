import type { DomSnippet } from "#interface/foundation/preview/previewTabs.ts"

/** What leaves for the agent: the passage that the user answers, his words, then the pieces of pages he picked. */
export function composeMessage(
  text: string,
  quote: string | undefined,
  snippets: readonly Pick<DomSnippet, "tag" | "html">[],
): string {
  const quoted = quote === undefined ? [] : [...quote.split("\n").map((line) => `> ${line}`), ""]
  const picked = snippets.flatMap(({ tag, html }) => [
    "",
    "---",
    `DOM Snippet (${tag}):`,
    "```html",
    html,
    "```",
  ])
  return [...quoted, text, ...picked].join("\n")
}
