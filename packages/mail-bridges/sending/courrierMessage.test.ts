/*
 * Checks the MIME message built from a request, mostly by giving it to an independent parser and
 * comparing what comes out with what went in. One test fixes the exact lines; the others cover
 * arbitrary texts and contents, long attachments, the forms an address may take, and the headers
 * that tie an answer to its thread. They all build through one helper, which returns both the raw
 * text, for line lengths, and the parsed mail.
 */
import * as fc from "fast-check"
import { type AddressObject, type ParsedMail, simpleParser } from "mailparser"
import { describe, expect, it } from "vitest"
import { type MessageOptions, mimeCourrier } from "./courrierMessage.ts"
import { newBoundary } from "./mimeMessage.ts"
import { type BridgeSendRequest, lireEnvoi } from "./sendRequest.ts"

const base: BridgeSendRequest = {
  mode: "NOUVEAU",
  a: ["a@b.fr"],
  cc: [],
  objet: "",
  corps: "",
  pieces: [],
  tentative: "tentative-1",
}

/**
 * Fills what a test leaves out from the base request. The boundary is random unless the options
 * give one, because they are spread last.
 */
async function build(request: Partial<BridgeSendRequest>, options: Partial<MessageOptions> = {}) {
  const message = mimeCourrier({ ...base, ...request }, { frontiere: newBoundary(), ...options })
  const text = Buffer.concat(message).toString()
  return { text, mail: await simpleParser(text) }
}
/**
 * The parser also allows a list of To headers, but the message has at most one, hence the cast.
 * Without recipients the result is undefined.
 */
const people = (mail: ParsedMail) =>
  (mail.to as AddressObject | undefined)?.value.map(({ name, address }) => [name, address])

describe("the mail that leaves", () => {
  it("has the lines that the provider expects", async () => {
    const pieces = [{ nom: "a.pdf", mime: "application/pdf", base64: "YQ==" }]
    // A fixed boundary makes the whole text predictable. Only the domain of the Message-ID is left
    // open.
    const { text } = await build(
      { cc: ["c@d.fr", "e@f.fr"], objet: "Réunion", corps: "Bonjour", pieces },
      { frontiere: "F" },
    )
    expect(text.split("\r\n")).toEqual([
      "To: a@b.fr",
      "Cc: c@d.fr, e@f.fr",
      "Subject: =?UTF-8?B?UsOpdW5pb24=?=",
      expect.stringMatching(/^Message-ID: <tentative-1@.+>$/),
      "MIME-Version: 1.0",
      'Content-Type: multipart/mixed; boundary="F"',
      "",
      "--F",
      "Content-Type: text/plain; charset=utf-8",
      "Content-Transfer-Encoding: base64",
      "",
      "Qm9uam91cg==",
      "",
      "--F",
      'Content-Type: application/pdf; name="a.pdf"',
      "Content-Transfer-Encoding: base64",
      'Content-Disposition: attachment; filename="a.pdf"',
      "",
      "YQ==",
      "",
      "--F--",
    ])
  })

  it("arrives as it was written, whatever the texts and the contents", async () => {
    // Whole graphemes leave out lone surrogates, which UTF-8 cannot carry and which could not come
    // back unchanged.
    const text = fc.string({ unit: "grapheme", maxLength: 120 })
    const pieces = fc.array(
      fc.record({
        nom: text.filter((name) => /[^\s"]/.test(name)),
        bytes: fc.uint8Array({ maxLength: 400 }),
      }),
      { maxLength: 3 },
    )
    await fc.assert(
      fc.asyncProperty(text, text, pieces, async (objet, corps, files) => {
        // Subject and file names are compared with what lireEnvoi returned, since it may tidy
        // them. Body and bytes are compared with the values drawn.
        const request = lireEnvoi({
          ...base,
          objet,
          corps,
          pieces: files.map(({ nom, bytes }) => ({ nom, base64: Buffer.from(bytes).toString("base64") })),
        })
        const { mail } = await build(request)
        expect(mail.subject ?? "").toBe(request.objet)
        expect(mail.attachments.map(({ filename }) => filename)).toEqual(request.pieces.map(({ nom }) => nom))
        expect(mail.attachments.map(({ content }) => [...content])).toEqual(
          files.map(({ bytes }) => [...bytes]),
        )
        // Line ends and trailing blanks are levelled on both sides: only the text itself must
        // survive.
        expect((mail.text ?? "").trimEnd()).toBe(corps.replaceAll("\r\n", "\n").trimEnd())
      }),
    )
  })

  it("cuts a large attachment into lines without losing a byte", async () => {
    // 700,001 is not a multiple of 3, so the base64 ends with padding. A line holds 57 bytes and
    // the pattern repeats every 251, so a line lost or moved would show.
    const content = Buffer.from(Array.from({ length: 700_001 }, (_, index) => index % 251))
    const { text, mail } = await build({
      pieces: [{ nom: "a", mime: "image/png", base64: content.toString("base64") }],
    })
    expect(content.equals(mail.attachments[0]!.content)).toBe(true)
    const longLines = text.split("\r\n").filter((line) => line.length > 76)
    // The one line over 76 characters is the multipart header with its random boundary, 82
    // characters long.
    expect(longLines).toEqual([expect.stringContaining("boundary=")])
  })
})

describe("the people written to", () => {
  it.each([
    [["a@b.fr"], [["", "a@b.fr"]]],
    [
      ["Anne Martin <a@b.fr>", "c@d.fr"],
      [
        ["Anne Martin", "a@b.fr"],
        ["", "c@d.fr"],
      ],
    ],
    [['"Martin, Anne" <a@b.fr>'], [["Martin, Anne", "a@b.fr"]]],
    [["Martin, Anne <a@b.fr>"], [["Martin, Anne", "a@b.fr"]]],
    [["Éric \\ Müller <a@b.fr>"], [["Éric \\ Müller", "a@b.fr"]]],
    [
      ["a@b.fr, Anne <c@d.fr>"],
      [
        ["", "a@b.fr"],
        ["Anne", "c@d.fr"],
      ],
    ],
    [["a@b.fr <a@b.fr>"], [["", "a@b.fr"]]],
  ])("are exactly those of %j", async (a, expected) => {
    expect(people((await build({ a })).mail)).toEqual(expected)
  })

  it("all receive the mail, however many they are: no line is too long for a server", async () => {
    const a = Array.from(
      { length: 100 },
      (_, index) => `Société ${index} <contact@societe-numero-${index}.fr>`,
    )
    const { text, mail } = await build({ a })
    expect(people(mail)).toHaveLength(100)
    // 998 characters, line end not counted, is the most a mail line may have.
    expect(Math.max(...text.split("\r\n").map((line) => line.length))).toBeLessThan(999)
  })
})

it("an answer follows its thread, and a received header brings no line of its own", async () => {
  const references = Array.from({ length: 60 }, (_, index) => `<${index}@un-serveur-lointain.fr>`)
  // The 60 references exceed 998 characters, so the header must be folded. The injected Bcc
  // becomes mere words of References, on continuation lines that begin with a space.
  const { mail, text } = await build(
    {},
    { enReponseA: "<9@b.fr>\r\n", references: references.join("\r\n ") + "\r\nBcc: espion@ailleurs.fr" },
  )
  expect(mail.inReplyTo).toBe("<9@b.fr>")
  expect(mail.references).toEqual(expect.arrayContaining([...references, "<9@b.fr>"]))
  expect(mail.bcc).toBeUndefined()
  // References are written only together with In-Reply-To: without a message answered they are
  // dropped.
  expect((await build({}, { references: "<1@b.fr>" })).text).not.toContain("References")
  expect(text).toContain("In-Reply-To: <9@b.fr>\r\n")
})
