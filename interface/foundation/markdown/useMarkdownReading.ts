import { useEffect, useState } from "react"
import { readMarkdown, type MarkdownReading } from "./text/readMarkdown.ts"

/** Longer than a model stops between two words. */
const REST_MS = 2_000
/** Enough for the longest fading of words that come every few milliseconds. */
const FADING_UPDATES = 16

interface GrowingReading {
  source: string
  isGrowing: boolean
  reading: MarkdownReading
  /** Where the text of each of the last updates begins among the characters that are shown. */
  updates: readonly number[]
}

/**
 * The blocks of a text. One that changes is being written, until it rests. `appearFrom` is where the text that fades in
 * begins when the view is first drawn; afterwards it is what each update adds.
 */
export function useMarkdownReading(source: string, appearFrom: number | undefined): GrowingReading {
  const [rested, setRested] = useState(appearFrom === undefined ? source : undefined)
  useEffect(() => {
    const timer = setTimeout(() => setRested(source), REST_MS)
    return () => clearTimeout(timer)
  }, [source])
  const isGrowing = source !== rested

  const [last, setLast] = useState<GrowingReading>(() => ({
    source,
    isGrowing,
    reading: readMarkdown(source, undefined, isGrowing),
    updates: appearFrom === undefined ? [] : [appearFrom],
  }))
  if (last.source === source && last.isGrowing === isGrowing) return last

  const reading = readMarkdown(source, last.reading, isGrowing)
  const updates = isGrowing && appearFrom !== undefined ? [...last.updates, last.reading.shownLength] : []
  const next = { source, isGrowing, reading, updates: updates.slice(-FADING_UPDATES) }
  setLast(next)
  return next
}
