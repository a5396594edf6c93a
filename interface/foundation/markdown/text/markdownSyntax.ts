import { Marked, type MarkedToken, type Token, type Tokens } from "marked"
import { footnoteSyntax, type FootnoteToken, type FootnoteReferenceToken } from "./footnoteSyntax.ts"
import { formulaSyntax, type FormulaToken } from "./formulaSyntax.ts"

/** What a text can hold, as the parser tells it. */
export type MarkdownToken = MarkedToken | FormulaToken | FootnoteToken | FootnoteReferenceToken

/** Tables, task lists and bare addresses, with formulas and footnotes; a line break in the text is one on the screen. */
const markdown = new Marked({ gfm: true, breaks: true, extensions: [...formulaSyntax, ...footnoteSyntax] })

export type LinkDefinitions = Record<string, { href: string; title?: string | null }>

export function parseMarkdown(
  text: string,
  known: LinkDefinitions = {},
): { tokens: MarkdownToken[]; definitions: LinkDefinitions } {
  const lexer = new markdown.Lexer(markdown.defaults)
  Object.assign(lexer.tokens.links, known)
  const tokens = lexer.lex(text)
  return { tokens: tokens as Token[] as MarkdownToken[], definitions: tokens.links }
}

export function markdownToHtml(text: string): string {
  return markdown.parse(text, { async: false })
}

export type { Tokens }
