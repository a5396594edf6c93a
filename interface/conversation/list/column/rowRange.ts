/** Rows from one position to before another; `to` is Infinity where the last rows are drawn, with those that will follow. */
export interface RowRange {
  from: number
  to: number
}

/** The rows that show between two heights of the column. */
export function rowsBetween(heights: readonly number[], top: number, bottom: number): RowRange {
  let from = 0
  let y = 0
  while (from < heights.length - 1 && y + heights[from]! < top) y += heights[from++]!
  let to = from
  while (to < heights.length && y < bottom) y += heights[to++]!
  return { from, to: to === heights.length ? Infinity : to }
}

/** The last rows, up to a height. */
export function lastRows(heights: readonly number[], height: number): RowRange {
  let from = heights.length
  for (let shown = 0; from > 0 && shown < height;) shown += heights[--from]!
  return { from, to: Infinity }
}

export function totalHeight(heights: readonly number[], from = 0, to = heights.length): number {
  let total = 0
  for (let row = from; row < Math.min(to, heights.length); row++) total += heights[row]!
  return total
}

/** What is near is drawn, and what was drawn stays until it is far: a small movement back and forth draws nothing. */
export function nextRange(drawn: RowRange, near: RowRange, notFar: RowRange): RowRange {
  const from = Math.min(near.from, Math.max(drawn.from, notFar.from))
  const to = Math.max(near.to, Math.min(drawn.to, notFar.to))
  // The reader went elsewhere at once.
  return drawn.to <= notFar.from || drawn.from >= notFar.to ? near : { from, to }
}
