const UNITS = ["B", "KB", "MB", "GB"]

/** « 512B », « 2KB », « 1.5MB »: short enough for a chip. */
export function formatChipSize(bytes: number): string {
  const rank = Math.min(3, Math.floor(Math.log2(Math.max(1, bytes)) / 10))
  const size = bytes / 1024 ** rank
  return `${rank < 2 ? Math.round(size) : size.toFixed(1)}${UNITS[rank]}`
}
