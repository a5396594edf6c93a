const LARGEST_CACHE = 1000

/** More than this is never left to reveal for long: a very fast answer is followed, not told minutes later. */
const FAR_BEHIND = 1500
const CATCH_UP_STEPS = 60

/** How many characters one step reveals: the more are waiting, the faster they come. */
export function charsPerTick(remaining: number): number {
  if (remaining <= 60) return 1
  if (remaining <= 200) return 2
  if (remaining <= 500) return 4
  if (remaining <= FAR_BEHIND) return 8
  return Math.max(16, Math.ceil((remaining - FAR_BEHIND) / CATCH_UP_STEPS))
}

export function nextTypedLength({
  currentLength,
  targetLength,
  charsPerTick: step = charsPerTick(targetLength - currentLength),
}: {
  currentLength: number
  targetLength: number
  charsPerTick?: number
}): number {
  return Math.min(currentLength + Math.max(1, step), Math.max(targetLength, currentLength))
}

/** How much of each answer was revealed: none is typed twice in a page. */
const typed = new Map<string, number>()

export function markTypewriterDone(key: string, length: number): void {
  if (!key || typedLength(key) >= length) return
  if (!typed.has(key) && typed.size >= LARGEST_CACHE) typed.delete(typed.keys().next().value!)
  typed.set(key, length)
}

export function typedLength(key: string): number {
  return typed.get(key) ?? 0
}

/** The beginning of a text, with the whole of its last word: a word that comes in pieces is hard to read. */
export function wholeWords(text: string, length: number): string {
  const restOfWord = /\S*/y
  restOfWord.lastIndex = length
  return text.slice(0, length) + restOfWord.exec(text)![0]
}
