import remend from "remend"

/** Marks whose text has not come yet: the stars of a bold word, the number of an item, the box of a task, a note. */
const BEGUN_MARKS = /(?:(?<=^|\s)(?:[*_~`#$|>-]{1,3}|(?<=^|\n\s*)\d{1,2}[.)]?|\[[ x]?\]?)|\[\^[^\]\s]*) ?$/

/** « [compte rendu] », whose address begins with the next letter. */
const NAMED_LINK = /\[([^\]^\n][^\]\n]*)\]$/

/** An image shows once its address is whole. */
const BEGUN_IMAGE = /(?<=^|\n)!$|!\[[^\]\n]*(?:\](?:\([^)\n]*)?)?$/

/** « $$ E = mc », on a line of its own. */
const BEGUN_FORMULA = /(?<=^|\n) {0,3}(\$\$|\\\[)(?!.*(?:\$\$|\\\])) *(?=.+$)/

/** The first lines of a table, whose second one, the row of dashes, is not whole. */
const BEGUN_TABLE = /(?:^|\n)( {0,3}\|[^\n]*)(?:\n[ |:-]*)?$/

/**
 * The last paragraph, list or table of an answer still being written, with its open constructs closed: bold words show
 * bold from their first letter, and a table is one from its first cell.
 */
export function completeOpenText(text: string): string {
  const begun = text
    .replace(BEGUN_IMAGE, "")
    .replace(BEGUN_MARKS, "")
    .replace(NAMED_LINK, "$1")
    .replace(BEGUN_FORMULA, "$1\n")
  const table = BEGUN_TABLE.exec(begun)
  if (!table || begun.slice(0, table.index).trimEnd().endsWith("|"))
    return remend(begun, { linkMode: "text-only", katex: false, singleTilde: false, comparisonOperators: false })
  const header = table[1]!.trim().replace(/(?<!\\)\|$/, "")
  const columns = header.split(/(?<!\\)\|/).length - 1
  return `${begun.slice(0, table.index)}\n${header}|\n|${"-|".repeat(columns)}`
}

/** The last code or formula, without the first marks of its closing line. */
export function withoutBegunEnd(text: string): string {
  return text.replace(/\n[`~$]{1,2}$/, "\n")
}
