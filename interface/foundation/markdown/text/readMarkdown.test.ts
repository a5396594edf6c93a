/*
 * Checks `readMarkdown` on texts that arrive piece by piece: the end result must equal a single
 * reading, words already shown must not vanish, and finished blocks must keep their tokens. The
 * growing tests pass each reading into the next call, which is what lets blocks be reused.
 * `textOf` flattens a reading to the words a reader sees, and a last table tells formulas from
 * amounts.
 */
import { expect, test } from "vitest"
import { EXAMPLE_ANSWER } from "../../kit/examples/texts/exampleAnswer.ts"
import type { MarkdownToken } from "./markdownSyntax.ts"
import { readMarkdown, type MarkdownReading } from "./readMarkdown.ts"

/**
 * The address of `[la notice][notice]` stands at the very end, so a finished block has to be read
 * again when it comes.
 */
const TEXT = `${EXAMPLE_ANSWER}
Voir [la notice][notice], 3 * 4 = 12, coût_total et *presque* **tout** ; 12 $ puis 15 $.

1. un

2. deux

[notice]: https://www.exemple.fr/notice
`

/** What a reader sees of a piece of the text. */
function shown(token: MarkdownToken): string {
  const all = (holders: readonly { tokens: unknown[] }[]) =>
    holders
      .flatMap(({ tokens }) => tokens as MarkdownToken[])
      .map(shown)
      .join("")
  // Lists and tables keep their tokens in items and cells, so they must be handled before the
  // general case of `tokens`.
  if (token.type === "list") return all(token.items)
  if (token.type === "table") return all([token.header, ...token.rows].flat())
  if (token.type === "image" || token.type === "def") return ""
  if ("tokens" in token && token.tokens) return all([{ tokens: token.tokens }])
  return "text" in token ? token.text : ""
}

const textOf = ({ blocks }: MarkdownReading) => blocks.map(({ token }) => shown(token)).join("\n")

test.each([1, 2, 7, 61, 400])(
  "a text that comes by %i characters reads as if it had come at once",
  (step) => {
    let reading: MarkdownReading | undefined
    // Stops short of the full length: the reading below is the first to see the whole text, and no
    // longer as a growing one.
    for (let end = 0; end < TEXT.length; end += step)
      reading = readMarkdown(TEXT.slice(0, end), reading, true)
    expect(readMarkdown(TEXT, reading)).toEqual(readMarkdown(TEXT))
  },
)

test.each(["", "|"])(
  "what was shown of an answer being written is never taken back (cursor « %s »)",
  (cursor) => {
    let reading = readMarkdown("")
    let before = ""
    const takenBack: string[] = []
    for (let end = 1; end <= EXAMPLE_ANSWER.length; end++) {
      reading = readMarkdown(EXAMPLE_ANSWER.slice(0, end) + cursor, reading, true)
      const now = textOf(reading).replace(/\|$/, "")
      // Blanks at the end may go. A loss is noted by the last 20 characters read, which tell where
      // it happened.
      if (!now.startsWith(before.trimEnd())) takenBack.push(EXAMPLE_ANSWER.slice(0, end).slice(-20))
      before = now
    }
    // A formula in a line shows as typed until its second dollar.
    expect(takenBack).toEqual(["soit $R = 0{,}05 \\times M_{TTC}$".slice(-20)])
  },
)

test("finished blocks stay the same while the text goes on, a cursor at its end", () => {
  const before = readMarkdown("# Titre\n\nUn\n\nDeux\n\nTr|", undefined, true)
  const after = readMarkdown("# Titre\n\nUn\n\nDeux\n\nTrois\n\nQ|", before, true)
  // Compares identity, not content: the title, `Un` and `Deux` must be the very same objects.
  expect(after.blocks.slice(0, 3).every(({ token }, index) => token === before.blocks[index]!.token)).toBe(
    true,
  )
  expect(textOf(after)).toBe("Titre\nUn\nDeux\nTrois\nQ|")
})

// In `12 $ à 15 $` a blank follows the first dollar, and in `US$12 et US$15` a digit follows the
// second, so neither pair counts. Between brackets, `x = 1` passes for its `=`, while `annexe 3`
// has no such sign.
test.each([
  ["de 12 $ à 15 $", "text"],
  ["US$12 et US$15", "text"],
  ["soit $x_1$.", "formula"],
  ["soit \\(x = 1\\).", "formula"],
  ["voir \\(annexe 3\\)", "text"],
])("« %s » holds a %s", (text, type) => {
  const { token } = readMarkdown(text).blocks[0]!
  const types = "tokens" in token ? (token.tokens as MarkdownToken[]).map((each) => each.type) : []
  expect(types.includes("formula")).toBe(type === "formula")
})
