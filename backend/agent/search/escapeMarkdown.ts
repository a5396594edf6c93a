/** A text of a document or of a file's name, shown as it is written. */
export function escapeMarkdown(text: string): string {
  return text.replace(/[\\`*_[\]<>#|~$]/g, "\\$&")
}
