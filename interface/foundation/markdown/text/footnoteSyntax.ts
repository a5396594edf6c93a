/*
 * Teaches `marked` two tokens: a block `[^label]: text` and an inline reference `[^label]`. Each
 * tokenizer matches at the start of its source, or returns undefined so that the parser tries its
 * other rules. Both render the label raised, with no link between them.
 */
import type { Token, TokenizerAndRendererExtension } from "marked"

export interface FootnoteToken {
  type: "footnote"
  raw: string
  label: string
  tokens: Token[]
}

export interface FootnoteReferenceToken {
  type: "footnoteReference"
  raw: string
  label: string
}

/** Notes stand where they are written, so that an answer still being written has nothing to move. */
export const footnoteSyntax: TokenizerAndRendererExtension[] = [
  {
    name: "footnote",
    level: "block",
    tokenizer(source): FootnoteToken | undefined {
      // The text runs on over the next lines until a blank one or one that begins with `[^`, so
      // notes in a row stay apart.
      const [raw, label, text] =
        /^\[\^([^\]\s]+)\]:[ \t]*(.*(?:\n(?!\[\^|\s*\n).+)*)(?:\n|$)/.exec(source) ?? []
      return raw ? { type: "footnote", raw, label: label!, tokens: this.lexer.inline(text!) } : undefined
    },
    renderer({ label, tokens }) {
      return `<p><sup>${label}</sup> ${this.parser.parseInline(tokens!)}</p>`
    },
  },
  {
    name: "footnoteReference",
    level: "inline",
    tokenizer(source): FootnoteReferenceToken | undefined {
      const [raw, label] = /^\[\^([^\]\s]+)\]/.exec(source) ?? []
      return raw ? { type: "footnoteReference", raw, label: label! } : undefined
    },
    renderer: ({ label }) => `<sup>${label}</sup>`,
  },
]
