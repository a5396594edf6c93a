/*
 * Turns character references into the characters they stand for, leaving unknown names as written.
 */
import { decodeNamedCharacterReference } from "decode-named-character-reference"

/** A text as it reads: `&eacute;` and `&#233;` are « é ». */
export function decodeCharacters(text: string): string {
  if (!text.includes("&")) return text
  return text.replace(
    /&(?:#(\d{1,7})|#x([\da-f]{1,6})|([a-z\d]+));/gi,
    (written, decimal, hexadecimal, name) => {
      if (name) return decodeNamedCharacterReference(name) || written
      const code = decimal ? Number(decimal) : parseInt(hexadecimal, 16)
      // Seven digits allow 9999999, past the last code point, on which `fromCodePoint` would
      // throw; zero gets the replacement character too.
      return code > 0 && code <= 0x10ffff ? String.fromCodePoint(code) : "\uFFFD"
    },
  )
}
