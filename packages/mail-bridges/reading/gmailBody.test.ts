/*
 * Checks which part of a Gmail message becomes its text, how its bytes are decoded and where a
 * long body is cut. The cases build small part trees and pass them through `extractBody`, so the
 * HTML conversion and the length limit are exercised along with the choice of part.
 */
import { expect, it } from "vitest"
import type { GmailPart } from "./gmailApi.ts"
import { extractBody } from "./gmailBody.ts"

/**
 * The header is deliberately awkward: lower-case name, mixed-case `CharSet`, spaces around the
 * equals sign, quotes and a trailing parameter. Without a charset there is no header, and decoding
 * falls back to UTF-8.
 */
function part(mimeType: string, text: string | Buffer, charset?: string): GmailPart {
  const headers = charset
    ? [{ name: "content-type", value: `${mimeType}; CharSet = "${charset}"; format=flowed` }]
    : []
  return { mimeType, headers, body: { data: Buffer.from(text).toString("base64url") } }
}
const multipart = (...parts: GmailPart[]): GmailPart => ({ mimeType: "multipart/mixed", parts })
/**
 * The last two bytes are control codes in strict ISO-8859-1; the expected text holds because
 * `TextDecoder` reads that label as windows-1252.
 */
const latin = Buffer.from([0xe9, 0x74, 0xe9, 0x20, 0x92, 0x80])

it.each<[string, GmailPart, string]>([
  ["plain text rather than HTML", multipart(part("text/html", "<b>a</b>"), part("text/plain", "été")), "été"],
  [
    "HTML when the plain text is empty",
    multipart(part("text/plain", ""), part("text/html", "<b>a</b>")),
    "a",
  ],
  [
    "a text deep inside",
    multipart({ mimeType: "application/pdf" }, multipart(multipart(part("text/plain", "a")))),
    "a",
  ],
  ["an HTML mail without parts", part("text/html", "<p>a</p>"), "a"],
  ["Western letters", part("text/plain", latin, "ISO-8859-1"), "été ’€"],
  ["UTF-8 under an unknown name", part("text/plain", "été", "x-inconnu"), "été"],
  ["nothing", multipart(), ""],
])("finds %s", (_, payload, text) => {
  expect(extractBody(payload)).toBe(text)
})

it("cuts a long body and says so", () => {
  // The limit is inclusive: 10,000 characters pass untouched, and one more brings the notice.
  expect(extractBody(part("text/plain", "a".repeat(10_000)))).toBe("a".repeat(10_000))
  expect(extractBody(part("text/plain", "a".repeat(10_001)))).toBe(
    `${"a".repeat(10_000)}\n\n[Message coupé ici par Orvel : 10\u202f000 caractères affichés sur 10\u202f001. Le message entier est dans votre messagerie.]`,
  )
})
