/*
 * Ties an editor and a rendered view to one text state: a change in the editor updates the state,
 * which feeds both sides. Edits last until the component unmounts.
 */
import { useState } from "react"
import { CodeEditor } from "../../../markdown/editor/CodeEditor.tsx"
import { MarkdownView } from "../../../markdown/MarkdownView.tsx"
import { EXAMPLE_ANSWER } from "./exampleAnswer.ts"

export function EditorExample() {
  const [text, setText] = useState(EXAMPLE_ANSWER)
  return (
    <div className="inner" style={{ flexDirection: "row", gap: 32, height: 700 }}>
      <div style={{ flex: 1, minWidth: 0 }}>
        <CodeEditor value={text} onChange={setText} />
      </div>
      <div style={{ flex: 1, minWidth: 0, overflow: "auto" }}>
        <MarkdownView>{text}</MarkdownView>
      </div>
    </div>
  )
}
