/*
 * Writes one French sentence in several encodings and expects the same text back from each, its
 * mark removed.
 */
import { expect, test } from "vitest"
import { decodeText } from "./decodeText.ts"

const text = "Béton coulé : 12 m³"
const bytes = (encoding: BufferEncoding, mark: number[] = []) =>
  Buffer.concat([Buffer.from(mark), Buffer.from(text, encoding)])

test.each([
  ["UTF-8", bytes("utf8")],
  ["UTF-8 with its mark", bytes("utf8", [0xef, 0xbb, 0xbf])],
  ["UTF-16, as Windows writes it", bytes("utf16le", [0xff, 0xfe])],
  ["UTF-16 the other way", bytes("utf16le", [0xff, 0xfe]).swap16()],
  ["the encoding of Windows", bytes("latin1")],
])("%s", (_, file) => expect(decodeText(file)).toBe(text))

test("the beginning of a text may stop inside a character; other files are no text", () => {
  // The second byte only begins the "é"; decoding as a stream holds it back instead of failing.
  expect(decodeText(bytes("utf8").subarray(0, 2))).toBe("B")
  expect(decodeText(new Uint8Array([80, 75, 3, 4, 0]))).toBeUndefined()
})
