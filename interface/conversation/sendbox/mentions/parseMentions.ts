export interface Mention {
  /** Positions in the text, the at sign's being the first. */
  start: number
  end: number
  /** The name, without the backslashes that let it hold a space. */
  query: string
}

const SEPARATOR = String.raw`\s,;!?()[\]{}`
// A backslash takes the character after it along, so that an escaped sign neither starts nor ends a name.
const PIECES = new RegExp(String.raw`(?<=^|[${SEPARATOR}])@((?:\\[^]?|[^\\${SEPARATOR}])*)`, "g")

/** The names of files that the text holds, each after an at sign. */
export function parseMentions(text: string): Mention[] {
  return [...text.matchAll(PIECES)].map(({ index, 0: token, 1: name = "" }) => ({
    start: index,
    end: index + token.length,
    query: name.replace(/\\([^])/g, "$1"),
  }))
}
