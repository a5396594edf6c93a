/*
 * Mounts one CodeMirror view inside a scrolling element and keeps it in step with the `value`,
 * `readOnly` and theme it is given. The first effect creates the view and the two after it reach
 * it through the `editor` ref, so their order must stay. Edits travel out through `onChange`; a
 * new `value` travels in as a transaction marked `fromOwner`, which the listener does not report
 * back.
 */
import { defaultKeymap, history, historyKeymap } from "@codemirror/commands"
import { foldGutter, foldKeymap } from "@codemirror/language"
import { Annotation, Compartment, EditorState, Transaction, type Extension } from "@codemirror/state"
import {
  EditorView,
  highlightActiveLine,
  highlightActiveLineGutter,
  keymap,
  lineNumbers,
} from "@codemirror/view"
import { useEffect, useEffectEvent, useRef, useState, type Ref } from "react"
import { useThemeContext } from "../../theme/ThemeProvider.tsx"
import { editorLook } from "./editorLook.ts"

interface CodeEditorProps {
  value: string
  onChange?: (text: string) => void
  readOnly?: boolean
  /** Receives the element that scrolls. */
  containerRef?: Ref<HTMLDivElement>
  onScroll?: (scrollTop: number, scrollHeight: number, clientHeight: number) => void
}

const TOOLS: Extension = [
  lineNumbers(),
  foldGutter(),
  highlightActiveLine(),
  highlightActiveLineGutter(),
  history(),
  keymap.of([...defaultKeymap, ...historyKeymap, ...foldKeymap]),
  EditorView.lineWrapping,
  editorLook,
]

/** Marks a text that came through `value`, which the owner of the editor knows already. */
const fromOwner = Annotation.define<boolean>()

export function CodeEditor({ value, onChange, readOnly = false, containerRef, onScroll }: CodeEditorProps) {
  const { theme } = useThemeContext()
  const place = useRef<HTMLDivElement>(null)
  const editor = useRef<EditorView>(null)
  // Held in state so that it stays the same object: `reconfigure` only acts on the compartment the
  // view was built with.
  const [settings] = useState(() => new Compartment())
  // Calls the latest `onChange`, so a new callback does not rebuild the view and lose its cursor
  // and history.
  const report = useEffectEvent((text: string) => onChange?.(text))

  useEffect(() => {
    const listen = EditorView.updateListener.of(({ docChanged, transactions, state }) => {
      if (docChanged && !transactions.some((each) => each.annotation(fromOwner))) report(state.doc.toString())
    })
    const view = new EditorView({ parent: place.current!, extensions: [settings.of([]), listen, TOOLS] })
    editor.current = view
    return () => view.destroy()
  }, [settings])

  useEffect(() => {
    const { state, dispatch } = editor.current!
    // When the owner hands back the text just reported, nothing is replaced and the cursor stays
    // put.
    if (state.doc.toString() === value) return
    // Not for the user to undo: the first undo would empty the document.
    const annotations = [fromOwner.of(true), Transaction.addToHistory.of(false)]
    dispatch({ changes: { from: 0, to: state.doc.length, insert: value }, annotations })
  }, [value])

  useEffect(() => {
    // `readOnly` stops the user's edits, not transactions dispatched from here, so a new `value`
    // still arrives.
    const chosen = [EditorState.readOnly.of(readOnly), EditorView.darkTheme.of(theme === "dark")]
    editor.current!.dispatch({ effects: settings.reconfigure(chosen) })
  }, [settings, readOnly, theme])

  return (
    <div
      ref={containerRef}
      style={{ height: "100%", overflow: "auto" }}
      onScroll={({ currentTarget: { scrollTop, scrollHeight, clientHeight } }) =>
        onScroll?.(scrollTop, scrollHeight, clientHeight)
      }
    >
      <div ref={place} style={{ minHeight: "100%", display: "grid" }} />
    </div>
  )
}
