import { useEffect, useState, type Ref } from "react"

/** In the last line of a text, wherever it ends: a paragraph, a title or a point of a list. */
const LAST_LINE = ":is(p, li, h1, h2, h3, h4, h5, h6):last-child"
const typingStyleSheet = new CSSStyleSheet()
typingStyleSheet.replaceSync(`
  [data-typing] ${LAST_LINE}:not([data-typing] :not(:last-child) *, :has(> :is(p, ul, ol)))::after {
    content: "|";
    margin-left: 1px;
    color: var(--primary);
    font-weight: 400;
  }
`)

/** Shows in the isolated text of an answer that more is to come. */
export function useTypingMark(isTyping: boolean): Ref<HTMLDivElement> {
  const [body, setBody] = useState<HTMLDivElement | null>(null)
  useEffect(() => {
    if (!body || !isTyping) return undefined
    const { adoptedStyleSheets } = body.getRootNode() as ShadowRoot
    if (!adoptedStyleSheets.includes(typingStyleSheet)) adoptedStyleSheets.push(typingStyleSheet)
    body.toggleAttribute("data-typing", true)
    return () => void body.removeAttribute("data-typing")
  }, [body, isTyping])
  return setBody
}
