/** A text has no zero byte, and other files have one soon. */
const BYTES_THAT_TELL = 8192

/**
 * The text that a file holds, nothing when it holds something else. Its encoding is the one that its first bytes announce,
 * else UTF-8, else the one of Windows, in which older French files are written without saying so.
 */
export function decodeText(bytes: Uint8Array): string | undefined {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder("utf-16le").decode(bytes)
  if (bytes[0] === 0xfe && bytes[1] === 0xff) return new TextDecoder("utf-16be").decode(bytes)
  if (bytes.subarray(0, BYTES_THAT_TELL).includes(0)) return undefined
  try {
    // As a stream: the beginning of a longer text may stop inside a character.
    return new TextDecoder("utf-8", { fatal: true }).decode(bytes, { stream: true })
  } catch {
    return new TextDecoder("windows-1252").decode(bytes)
  }
}
