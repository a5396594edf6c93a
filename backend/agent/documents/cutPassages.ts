import type { Part } from "./reading/readDocument.ts"

const LENGTH = 900

/** Cuts the parts of a document into pieces short enough to quote and long enough to understand, at ends of lines. */
export function cutPassages(parts: Part[]): Part[] {
  return parts.flatMap(({ place, text, columns }) => {
    const pieces: string[] = []
    for (const line of text.split("\n").flatMap(cutLongLine)) {
      const last = pieces.at(-1)
      if (last !== undefined && last.length + line.length < LENGTH)
        pieces[pieces.length - 1] = `${last}\n${line}`
      else if (line.trim()) pieces.push(line)
    }
    return pieces.map((piece) => ({ place, text: columns ? `${columns}\n${piece}` : piece }))
  })
}

/** Some documents hold whole chapters on one line. */
function cutLongLine(line: string): string[] {
  return line.length <= LENGTH ? [line] : (line.match(/[^]{1,900}(?=\s|$)|[^]{1,900}/g) ?? [])
}
