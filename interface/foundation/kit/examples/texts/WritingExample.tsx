/*
 * Shows, on demand, a sample answer growing as if it were being written, a text of 5 000 lines
 * rendered as Markdown, or those lines as bare paragraphs. `shown` holds the choice, so one view
 * is mounted at a time.
 */
import { useEffect, useState } from "react"
import { MarkdownView } from "../../../markdown/MarkdownView.tsx"
import { EXAMPLE_ANSWER } from "./exampleAnswer.ts"

const LONG_ANSWER_LINES = 5_000
/**
 * Four characters every 25 ms make 160 characters a second.
 */
const TICK_MS = 25
const CHARACTERS = 4

function longAnswer(): string {
  const lines: string[] = []
  // Whole copies are added until there are enough lines; the last may overshoot, and the slice
  // cuts it.
  for (let part = 1; lines.length < LONG_ANSWER_LINES; part++)
    lines.push(...EXAMPLE_ANSWER.replace("semaine 46", `partie ${part}`).split("\n"))
  return lines.slice(0, LONG_ANSWER_LINES).join("\n")
}

/** An answer as it comes, and a very long one beside the same text as bare paragraphs. */
export function WritingExample() {
  // The function itself is passed, so React builds the long text on mounting and not at each
  // click.
  const [text] = useState(longAnswer)
  const [shown, setShown] = useState<"written" | "long" | "paragraphs">()
  return (
    <div className="inner">
      <div className="dec">
        <button type="button" className="btn" onClick={() => setShown("written")}>
          Écrire la réponse
        </button>
        <button type="button" className="btn" onClick={() => setShown("long")}>
          Réponse de 5 000 lignes
        </button>
        <button type="button" className="btn" onClick={() => setShown("paragraphs")}>
          Les mêmes lignes, sans mise en forme
        </button>
        <button type="button" className="btn ghost" onClick={() => setShown(undefined)}>
          Effacer
        </button>
      </div>
      <div style={{ width: 720, marginTop: 24 }} data-testid="texte">
        {shown === "written" && <WrittenAnswer />}
        {shown === "long" && <MarkdownView>{text}</MarkdownView>}
        {shown === "paragraphs" && text.split("\n\n").map((part, index) => <p key={index}>{part}</p>)}
      </div>
    </div>
  )
}

function WrittenAnswer() {
  const [length, setLength] = useState(0)
  useEffect(() => {
    const timer = setInterval(() => setLength((before) => before + CHARACTERS), TICK_MS)
    return () => clearInterval(timer)
  }, [])
  // The appended part starts four characters back: 8 shown gives 4. At 0 the `&&` yields 0, not
  // −4.
  return (
    <MarkdownView animateAppendFrom={length && length - CHARACTERS}>
      {EXAMPLE_ANSWER.slice(0, length)}
    </MarkdownView>
  )
}
