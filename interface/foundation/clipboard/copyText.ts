/** Puts a text on the clipboard; rejects when the browser refuses. */
export async function copyText(text: string): Promise<void> {
  if (typeof document === "undefined") throw new Error("copyText requires a browser environment")
  if (window.isSecureContext && navigator.clipboard) return navigator.clipboard.writeText(text)
  // A page served over plain HTTP has the old way only: copying what is selected.
  const focused = document.activeElement
  const field = document.createElement("textarea")
  field.value = text
  field.style.cssText = "position: fixed; top: -9999px; left: -9999px"
  document.body.append(field)
  try {
    field.focus()
    field.select()
    if (!document.execCommand("copy")) throw new Error("execCommand copy returned false")
  } finally {
    field.remove()
    if (focused instanceof HTMLElement && focused.isConnected) focused.focus()
  }
}
