/** A code block as it is shown and copied; JSON is indented again when nothing of what it says is lost by that. */
export function formatCodeText(text: string): string {
  const written = text.replace(/\n$/, "")
  if (!/^\s*[[{]/.test(written)) return written
  try {
    const value: unknown = JSON.parse(written)
    return saysTheSame(written, JSON.stringify(value)) ? JSON.stringify(value, null, 2) : written
  } catch {
    return written
  }
}

/** Reading a number may round it, a key written twice is kept once, and keys that are numbers move first. */
function saysTheSame(written: string, again: string): boolean {
  const compact = written.replace(/"(?:[^"\\]|\\.)*"|\s+/g, (part) =>
    part.startsWith('"') ? JSON.stringify(JSON.parse(part)) : "",
  )
  return compact === again
}
