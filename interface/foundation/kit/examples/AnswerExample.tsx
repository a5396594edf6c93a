/*
 * Draws one Markdown answer twice, side by side, to compare its layout in a wide column, which may
 * shrink below 720 pixels, and in one fixed at 320.
 */
import { MarkdownView } from "../../markdown/MarkdownView.tsx"
import { EXAMPLE_ANSWER } from "./exampleAnswer.ts"

export function AnswerExample() {
  return (
    <div className="inner" style={{ flexDirection: "row", gap: 64, alignItems: "start", maxWidth: "none" }}>
      <div style={{ flex: "0 1 720px", minWidth: 0 }}>
        <MarkdownView>{EXAMPLE_ANSWER}</MarkdownView>
      </div>
      <div style={{ flex: "0 0 320px" }}>
        <MarkdownView>{EXAMPLE_ANSWER}</MarkdownView>
      </div>
    </div>
  )
}
