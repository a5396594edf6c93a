import remend from "remend"

/** Marks whose text has not come yet: the stars of a bold word, the box of a task, a note. */
const BEGUN_MARKS = /(?:(?<=^|\s)(?:[*_~`#$<>-]{1,3}|\[[ x]?\]?)|\[\^[^\]\s]*) ?$/

/** The number of an item, or the first mark of a table or an image. */
const BEGUN_LINE = /(?<=^|\n\s*)(?:\d{1,2}[.)]?|[|!]) ?$/

/** An image shows once its address is whole. */
const BEGUN_IMAGE = /!\[[^\]\n]*(?:\](?:\([^)\n]*)?)?$/

/** « [compte rendu] », whose address begins with the next letter. */
const NAMED_LINK = /\[([^\]^\n][^\]\n]*)\]$/

/** « $$ E = mc », on a line of its own. */
const BEGUN_FORMULA = /(?<=^|\n) {0,3}(\$\$|\\\[)(?!.*(?:\$\$|\\\])) *(?=.+$)/

/** The first lines of a table, whose second one, the row of dashes, is not whole. */
const BEGUN_TABLE = /(?:^|\n)( {0,3}\|[^\n]*)(?:\n[ |:-]*)?$/

/**
 * The last paragraph, list or table of an answer still being written, with its open constructs closed: bold words show
 * bold from their first letter, and a table is one from its first cell.
 */
export function completeOpenText(text: string): string {
  // The cursor that a typewriter shows after its last letter, or the end of a row: it stays the last.
  const end = /\S.*\|$/.test(text) ? "|" : ""
  const begun = text
    .slice(0, text.length - end.length)
    .replace(BEGUN_IMAGE, "")
    .replace(BEGUN_MARKS, "")
    .replace(BEGUN_LINE, "")
    .replace(NAMED_LINK, "$1")
    .replace(BEGUN_FORMULA, "$1\n")
  return completeTable(begun) ?? completeMarks(begun) + end
}

function completeMarks(text: string): string {
  const words = text.trimEnd()
  const completed = remend(words, {
    linkMode: "text-only",
    katex: false,
    singleTilde: false,
    comparisonOperators: false,
  })
  return completed + text.slice(words.length)
}

function completeTable(text: string): string | undefined {
  const begun = BEGUN_TABLE.exec(text)
  if (!begun) return undefined
  const before = text.slice(0, begun.index)
  // A later row.
  if (before.trimEnd().endsWith("|")) return undefined
  const header = begun[1]!.trim().replace(/(?<!\\)\|$/, "")
  const columns = header.split(/(?<!\\)\|/).length - 1
  return `${before}\n${header}|\n|${"-|".repeat(columns)}`
}

/** The last code or formula, without the marks of its closing line. */
export function withoutBegunEnd(text: string): string {
  return text.replace(/\n[`~$]{1,3}\|?$/, "\n")
}
