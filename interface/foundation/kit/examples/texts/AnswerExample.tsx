/*
 * Renders the same answer twice side by side, in a column of 720 pixels that may shrink and a
 * fixed one of 320, under a single provider that gives both the root folder and project for local
 * images.
 */
import { LocalImageView } from "../../../markdown/images/LocalImageView.tsx"
import { MarkdownView } from "../../../markdown/MarkdownView.tsx"
import { EXAMPLE_ANSWER } from "./exampleAnswer.ts"

export function AnswerExample() {
  return (
    <LocalImageView.Provider value={{ root: "/chantiers/tilleuls", projectId: "tilleuls" }}>
      <div className="inner" style={{ flexDirection: "row", gap: 64, alignItems: "start", maxWidth: "none" }}>
        <div style={{ flex: "0 1 720px", minWidth: 0 }}>
          <MarkdownView>{EXAMPLE_ANSWER}</MarkdownView>
        </div>
        <div style={{ flex: "0 0 320px", minWidth: 0 }}>
          <MarkdownView>{EXAMPLE_ANSWER}</MarkdownView>
        </div>
      </div>
    </LocalImageView.Provider>
  )
}
