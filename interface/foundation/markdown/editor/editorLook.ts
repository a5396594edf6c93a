import { EditorView } from "@codemirror/view"

/** The editor in the colours of the page; the element around it scrolls, with the whole text inside. */
export const editorLook = EditorView.theme({
  "&": { background: "var(--bg-1)", color: "var(--text-primary)", fontSize: "14px", textAlign: "left" },
  "&.cm-focused": { outline: "none" },
  ".cm-scroller": { overflow: "visible", fontFamily: "var(--font-mono)", lineHeight: "22px" },
  ".cm-content": { padding: "12px 0", caretColor: "var(--brand)" },
  ".cm-line": { padding: "0 16px 0 8px" },
  ".cm-gutters": { border: "0", background: "var(--bg-1)", color: "var(--text-secondary)" },
  ".cm-activeLine, .cm-activeLineGutter": { background: "var(--bg-hover)" },
})
