/** « 734.0K », « 1.0M »; a limit is written without its empty decimal. */
export function compactTokenCount(count: number, dropsZero = false): string {
  const [divisor, unit] = count >= 1_000_000 ? [1_000_000, "M"] : count >= 1_000 ? [1_000, "K"] : []
  if (!divisor) return String(count)
  const digits = (count / divisor).toFixed(1)
  return `${dropsZero ? digits.replace(/\.0$/, "") : digits}${unit}`
}
