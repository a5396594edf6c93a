/** A typed text without the blanks around it; null when nothing else was typed. */
export function textOrNull(text: unknown): string | null {
  return (typeof text === "string" && text.trim()) || null
}
