import type { Part } from "./readDocument.ts"

export interface Section {
  /** From 1; 0 for what stands before any heading. */
  level: number
  heading: string
  text: string
}

/** Sections as parts, each placed under the heading above its own: « 3. Étanchéité › 3.2 Relevés ». */
export function placeSections(sections: Section[]): Part[] {
  const headings: string[] = []
  return sections.map(({ level, heading, text }) => {
    headings.length = Math.max(0, level - 1)
    if (level > 0) headings[level - 1] = heading
    // The first level is the title of the document, when others are under it.
    const way = headings.slice(level > 1 ? 1 : 0).filter(Boolean)
    return { place: way.slice(-2).join(" › "), text }
  })
}
