import { isFormula } from "../formulas/isFormula.ts"
import { completeOpenText, withoutBegunEnd } from "./completeOpenText.ts"
import { parseMarkdown, type LinkDefinitions, type MarkdownToken } from "./markdownSyntax.ts"
import { shownLength } from "./shownLength.ts"

/** A paragraph, a list, a table…: what a text is made of at its first level. */
export interface MarkdownBlock {
  token: MarkdownToken
  /** Where its characters begin among all those that are shown. */
  shownFrom: number
}

export interface MarkdownReading {
  text: string
  blocks: readonly MarkdownBlock[]
  shownLength: number
  /** The first block that what comes next may still change, and where it begins in the text. */
  open: { block: number; at: number }
  /** The addresses that links of the text name, as one text. */
  definitions: string
}

/** A line being written may join the last block to the one before it, but reaches no further. */
const OPEN_BLOCKS = 2

const NOTHING_READ: MarkdownReading = {
  text: "",
  blocks: [],
  shownLength: 0,
  open: { block: 0, at: 0 },
  definitions: "{}",
}

/**
 * Reads a text as blocks. Given the reading of what stood before, only the last blocks are read again, and a block that
 * did not change keeps its token. While the text grows, its last block is read as if it were finished.
 */
export function readMarkdown(source: string, before = NOTHING_READ, isGrowing = false): MarkdownReading {
  const text = source.includes("\r") ? source.replace(/\r\n?/g, "\n") : source
  const { open } = text.startsWith(before.text.slice(0, before.open.at)) ? before : NOTHING_READ
  const blocks = before.blocks.slice(0, open.block)
  const known: LinkDefinitions = {}
  for (const { token } of blocks)
    if (token.type === "def") known[token.tag] ??= { href: token.href, title: token.title }

  const parsed = parseMarkdown(ownCopy(text.slice(open.at)), known)
  const definitions = JSON.stringify(parsed.definitions)
  // A link of a finished block may have waited for an address that has only come now.
  if (blocks.length > 0 && definitions !== before.definitions)
    return readMarkdown(source, undefined, isGrowing)

  const last = parsed.tokens.findLast(({ type }) => type !== "space")
  const starts: (typeof open)[] = []
  let at = open.at
  let shownFrom = before.blocks[open.block]?.shownFrom ?? (open.block > 0 ? before.shownLength : 0)
  for (const token of parsed.tokens) {
    if (token.type !== "space") starts.push({ block: blocks.length, at })
    at += token.raw.length
    const shown = isGrowing && token === last ? parseOpenBlock(token, parsed.definitions) : [token]
    for (const read of shown) {
      if (read.type === "space") continue
      const same = before.blocks[blocks.length]?.token
      const isSame = same?.raw === read.raw && definitions === before.definitions
      blocks.push({ token: isSame ? same : read, shownFrom })
      shownFrom += shownLength(read)
    }
  }
  return {
    text,
    blocks,
    shownLength: shownFrom,
    open: starts.at(-OPEN_BLOCKS) ?? starts[0] ?? open,
    definitions,
  }
}

/** A piece of a text otherwise keeps the whole of it in memory: a growing text would stay once for each of its blocks. */
function ownCopy(piece: string): string {
  return structuredClone(piece)
}

function parseOpenBlock(token: MarkdownToken, definitions: LinkDefinitions): MarkdownToken[] {
  const parse = (text: string) => parseMarkdown(text, definitions).tokens
  switch (token.type) {
    case "hr":
      return [token]
    case "displayFormula":
      return parse(withoutBegunEnd(token.raw))
    case "code": {
      // On its first line, the name of the language is still being written.
      if (!token.raw.includes("\n")) return []
      const { raw, lang = "", text } = token
      if (isFormula(lang, text) && !/\n *[`~]{3,}\s*$/.test(raw))
        return [{ type: "displayFormula", raw, text, open: true }]
      return parse(withoutBegunEnd(raw))
    }
    default:
      return parse(completeOpenText(token.raw))
  }
}
