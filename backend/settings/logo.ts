export const LOGO_MAX_BYTES = 512 * 1024

/** The type that the bytes themselves show: documents embed the logo, whatever its file was called. */
export function imageTypeOf(bytes: Buffer): string | undefined {
  const start = bytes.toString("latin1", 0, 12)
  if (start.startsWith("\x89PNG\r\n\x1a\n")) return "image/png"
  if (start.startsWith("\xff\xd8\xff")) return "image/jpeg"
  if (/^RIFF[^]{4}WEBP$/.test(start)) return "image/webp"
  return undefined
}
