import { startTransition, useEffect, useState } from "react"
import { MarkdownBlock } from "./MarkdownBlock.tsx"
import type { MarkdownBlock as MarkdownBlockText } from "./text/readMarkdown.ts"
import { useMarkdownReading } from "./useMarkdownReading.ts"

/** More than a window shows. */
const FIRST_BLOCKS = 100
const SECTION_BLOCKS = 50

/** How many blocks are drawn: a very long text shows its beginning at once, and the rest a little later, piece by piece. */
function useDrawnBlocks(total: number): number {
  const [drawn, setDrawn] = useState(FIRST_BLOCKS)
  useEffect(() => {
    // Always ahead, so that a text that grows never waits for it.
    if (drawn < total + SECTION_BLOCKS) startTransition(() => setDrawn(drawn + SECTION_BLOCKS))
  }, [drawn, total])
  return drawn
}

/** In pixels, for the scroll bar, until the section has been laid out. */
function likelyHeight(blocks: readonly MarkdownBlockText[]): number {
  return blocks.reduce((height, { token }) => height + 20 + token.raw.length / 2, 0)
}

export function MarkdownText({ text, appearFrom }: { text: string; appearFrom?: number }) {
  const { reading, updates } = useMarkdownReading(text, appearFrom)
  const drawn = Math.min(useDrawnBlocks(reading.blocks.length), reading.blocks.length)

  const draw = (start: number, end: number) =>
    reading.blocks.slice(start, end).map(({ token, shownFrom }, index) => {
      const shownTo = reading.blocks[start + index + 1]?.shownFrom ?? reading.shownLength
      const appears = updates.length > 0 && shownTo > updates[0]!
      return <MarkdownBlock key={start + index} token={token} {...(appears && { shownFrom, updates })} />
    })

  const sections = []
  for (let start = FIRST_BLOCKS; start < drawn; start += SECTION_BLOCKS) {
    const end = Math.min(start + SECTION_BLOCKS, drawn)
    const containIntrinsicHeight = `auto ${likelyHeight(reading.blocks.slice(start, end))}px`
    sections.push(
      <div key={start} className="section" style={{ containIntrinsicHeight }}>
        {draw(start, end)}
      </div>,
    )
  }
  return (
    <>
      {draw(0, Math.min(FIRST_BLOCKS, drawn))}
      {sections}
    </>
  )
}
