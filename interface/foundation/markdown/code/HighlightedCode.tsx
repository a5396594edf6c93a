import highlighter from "highlight.js/lib/common"
import { memo } from "react"

/** In a file of its own, with the grammars of the languages: most texts have no code. */
export default memo(function HighlightedCode({ text, language }: { text: string; language: string }) {
  if (!highlighter.getLanguage(language)) return <code>{text}</code>
  // The highlighter escapes the text and adds nothing but its own spans.
  const { value } = highlighter.highlight(text, { language, ignoreIllegals: true })
  return <code dangerouslySetInnerHTML={{ __html: value }} />
})
