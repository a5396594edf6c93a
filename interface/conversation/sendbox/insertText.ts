/** Puts a text where the caret is, in place of what is selected, as if it were typed: it can be undone. */
export function insertText(field: HTMLTextAreaElement, text: string): void {
  field.focus()
  // Old, and the only way that keeps the history of the field.
  if (document.execCommand?.(text ? "insertText" : "delete", false, text)) return
  field.setRangeText(text, field.selectionStart, field.selectionEnd, "end")
  field.dispatchEvent(new InputEvent("input", { bubbles: true }))
}
