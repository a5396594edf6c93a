const MAX_LENGTH = 50

/** A conversation's title from what the user wrote first: its first line that says something. */
export function titleFromText(text: string): string | undefined {
  const line = text
    .replaceAll("\r", "")
    .split("\n")
    .map((line) => line.trim())
    .find((line) => line !== "" && line !== "```")
  const title = line
    ?.replace(/^[#>*\-\d.\s]+/, "")
    .replace(/\s+/g, " ")
    .trim()
    .slice(0, MAX_LENGTH)
  return title || undefined
}
