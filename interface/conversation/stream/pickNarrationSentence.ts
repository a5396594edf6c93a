import { looksTechnical } from "./toolResultDisplay.ts"

const FRENCH = new Set(
  "le la les des du de un une et est je j que qui pour dans sur avec pas au aux ce cette ces il on puis par sont mais ou en".split(
    " ",
  ),
)
// « it's » is cut at its apostrophe, as « l’analyse » is.
const ENGLISH = new Set(
  "the and is are to of i this that for with it on be now let me need will should from then which these those there at if no not looks line across instead applied pricing check checking continuing calculating items values rendering total totals explicit consistent competing bidders so but as by an we my its here what about into also using each".split(
    " ",
  ),
)
const CLIP_LENGTH = 140

const BOLD = /\*\*([^*\n]{3,120})\*\*/g
const BOLD_LINE = /^\s*\*\*[^*]+\*\*\s*$/

const NUMBER = /\d+(?:[.,]\d+)?/g
/** Paths, and names of a program. */
const REJECTED = [
  /(?:^|[\s(«"'])(?:\/[^\s/]+){2,}/,
  /\b[A-Za-z]:\\/,
  /\b[a-z0-9]+_[a-z0-9_]+\b/,
  /\b[a-z]+[A-Z][A-Za-z]+\(/,
]

/** Of the agent's commentary on its work, the one sentence that the user can read as a status; null when none can. */
export function pickNarrationSentence(text: unknown): string | null {
  if (typeof text !== "string" || text.trim() === "") return null
  const bold = [...text.matchAll(BOLD)].map(([, inner]) => inner!.trim())
  const sentences = text
    .split(/[\r\n]+/)
    .filter((line) => !BOLD_LINE.test(line))
    .flatMap((line) => stripMarkdown(line).split(/(?<=[.!?…])\s+/))
    .filter((piece) => piece.length >= 12 && /[.!?…]$/.test(piece))
  const chosen = [...sentences.reverse(), ...bold.reverse()].map(stripMarkdown).find(isReadable)
  return chosen === undefined ? null : clip(chosen)
}

function stripMarkdown(line: string): string {
  return line
    .replace(/`|\*\*|__/g, "")
    .replace(/^\s*#{1,6}\s*/, "")
    .replace(/^\s*(?:[-*•]\s+)+/, "")
    .replace(/\s+/g, " ")
    .trim()
}

function isReadable(sentence: string): boolean {
  return (
    /^\p{Lu}/u.test(sentence) &&
    // Figures read badly out of their table.
    (sentence.match(NUMBER) ?? []).length < 3 &&
    !REJECTED.some((pattern) => pattern.test(sentence)) &&
    !looksTechnical(sentence) &&
    isFrench(sentence)
  )
}

/** The agent thinks in English at times; little words give a language away. */
function isFrench(sentence: string): boolean {
  const words =
    sentence
      .normalize("NFC")
      .toLowerCase()
      .match(/[a-zà-öø-ÿœæ]+/g) ?? []
  const french = words.filter((word) => FRENCH.has(word)).length
  const english = words.filter((word) => ENGLISH.has(word)).length
  return french >= 2 && french >= 2 * english
}

function clip(sentence: string): string {
  if (sentence.length <= CLIP_LENGTH) return sentence
  const cut = sentence.slice(0, CLIP_LENGTH)
  const blank = cut.lastIndexOf(" ")
  return `${(blank > 60 ? cut.slice(0, blank) : cut).replace(/[\s,;:]+$/, "")}…`
}
