import { simpleParser } from "mailparser"
import { afterEach, beforeEach, describe, expect, it } from "vitest"
import { type ConnectedMailboxes, connectedMailboxes } from "#tests/stand-ins/mail/connectedMailboxes.ts"
import { lireEnvoi } from "./sendRequest.ts"

let mailboxes: ConnectedMailboxes
beforeEach(async () => void (mailboxes = await connectedMailboxes()))
afterEach(() => mailboxes.providers.stop())

const tentative = "3f0c1c52-tentative"
/**
 * Several tests spread this request, attempt included. Where one mailbox must hold a second mail,
 * the test has to give it another attempt.
 */
const notice = lireEnvoi({
  mode: "NOUVEAU",
  a: ["jean@lot03.fr"],
  objet: "Mise en demeure",
  corps: "Monsieur,\nsous huit jours.",
  tentative,
})
/**
 * The size counts decoded bytes, and the base64 text is a third longer. The accented name makes
 * each provider carry more than ASCII in it.
 */
const withPiece = (bytes: number, fill = 7) => ({
  ...notice,
  pieces: [
    { nom: "Constat été.pdf", mime: "application/pdf", base64: Buffer.alloc(bytes, fill).toString("base64") },
  ],
})

describe("a mail sent from Gmail", () => {
  it("leaves from its draft, and can be found by its attempt at every step", async () => {
    const { gmail, providers } = mailboxes
    expect(await gmail.verifierCourrier(tentative)).toEqual({ etat: "INTROUVABLE" })
    const draft = await gmail.brouillonCourrier(notice)
    expect(draft).toEqual({
      brouillon: expect.any(String),
      filExterne: expect.any(String),
      lien: `https://mail.google.com/mail/u/0/#all/${draft.filExterne}`,
    })
    expect(await gmail.verifierCourrier(tentative)).toEqual({ etat: "BROUILLON" })
    const sent = await gmail.envoyerCourrier(draft.brouillon)
    expect(sent).toEqual({ messageId: expect.any(String), filExterne: draft.filExterne })
    expect(await gmail.verifierCourrier(tentative)).toEqual({
      etat: "ENVOYE",
      ...sent,
      internetId: expect.stringContaining(`<${tentative}@`),
    })
    // Adding the TRASH label leaves SENT in place, so a mail thrown away still counts as sent.
    providers.gmail.changeLabels(sent.messageId, ["TRASH"], [])
    expect(await gmail.verifierCourrier(tentative)).toMatchObject({ etat: "ENVOYE" })
    const mail = await simpleParser(providers.gmail.sent[0]!)
    expect(mail).toMatchObject({ subject: notice.objet, text: notice.corps })
  })

  it("leaves once when the application dies before each answer", async () => {
    const { gmail, providers } = mailboxes
    // The pattern stops at /drafts, so the sending, whose path goes on to /drafts/send, is not
    // touched. The provider has made the draft although the call fails, as the next check shows.
    providers.spoil(/POST .*\/drafts$/, "answer lost")
    await expect(gmail.brouillonCourrier(notice)).rejects.toThrow()
    expect(await gmail.verifierCourrier(tentative)).toEqual({ etat: "BROUILLON" })

    // The second call finds the first draft by its Message-ID and answers that one: one draft, not
    // two.
    const draft = await gmail.brouillonCourrier(notice)
    expect(providers.gmail.drafts.size).toBe(1)
    providers.spoil(/POST .*\/drafts\/send/, "answer cut")
    await expect(gmail.envoyerCourrier(draft.brouillon)).rejects.toThrow()
    expect(await gmail.verifierCourrier(tentative)).toMatchObject({ etat: "ENVOYE" })

    // The sending used up the draft, so Gmail itself answers 404 to a second one. Asking for the
    // draft again is refused earlier, by the search for the attempt.
    await expect(gmail.envoyerCourrier(draft.brouillon)).rejects.toMatchObject({ status: 404 })
    await expect(gmail.brouillonCourrier(notice)).rejects.toThrow("Gmail : ce courrier est déjà parti")
    expect(providers.gmail.sent).toHaveLength(1)
  })

  it("answers in the thread, with what lets other mailboxes follow it; a forward starts its own", async () => {
    const { gmail, providers } = mailboxes
    const origin = providers.gmail.receive(
      { messageId: "<2@b.fr>", references: "<1@b.fr>" },
      { threadId: "fil" },
    )
    const reply = lireEnvoi({ ...notice, mode: "REPONSE", origine: origin.id })
    expect(await gmail.brouillonCourrier(reply)).toMatchObject({ filExterne: "fil" })
    // With the attempt of the reply, the forward would be taken for the same mail and get the
    // reply's draft back, in thread "fil".
    const forward = lireEnvoi({ ...notice, mode: "TRANSFERT", origine: origin.id, tentative: "transfert-1" })
    expect((await gmail.brouillonCourrier(forward)).filExterne).not.toBe("fil")
    const [answered, forwarded] = await Promise.all(
      [...providers.gmail.drafts.values()].map(({ raw }) => simpleParser(raw)),
    )
    expect(answered).toMatchObject({ inReplyTo: "<2@b.fr>", references: ["<1@b.fr>", "<2@b.fr>"] })
    expect(forwarded!.inReplyTo).toBeUndefined()

    // The new attempt matters here too: with the old one the existing draft would be answered
    // before the origin is read. As that reading comes before the creation, a missing origin
    // leaves no third draft behind.
    const orphan = lireEnvoi({ ...reply, origine: "disparu", tentative: "orphelin-1" })
    await expect(gmail.brouillonCourrier(orphan)).rejects.toMatchObject({ status: 404 })
    expect(providers.gmail.drafts.size).toBe(2)
  })

  it("carries large attachments in an upload of its own, with the time that takes", async () => {
    const { gmail, providers, letExpire } = mailboxes
    // In base64 lines the attachment makes a message of a little under 4,800,000 bytes. That is
    // above the 4,000,000 of the upload threshold, and gives a time limit of 15 + 48 = 63 seconds.
    const request = withPiece(3_500_000)
    providers.spoil(/POST .*\/upload\//, "no answer")
    // The expectation is attached before the clock moves, so that the rejection already has a
    // handler when it comes. It is awaited only after the last millisecond has passed.
    const late = expect(gmail.brouillonCourrier(request)).rejects.toThrow(
      "Gmail API timeout (63s) — brouillon",
    )
    await letExpire(/\/upload\//, 62_999)
    mailboxes.clock.advance(1)
    await late
    const { brouillon } = await gmail.brouillonCourrier(request)
    await gmail.envoyerCourrier(brouillon)
    const [piece] = (await simpleParser(providers.gmail.sent[0]!)).attachments
    expect(piece).toMatchObject({ filename: "Constat été.pdf", contentType: "application/pdf" })
    expect(piece!.content.equals(Buffer.alloc(3_500_000, 7))).toBe(true)
    expect(providers.gmail.sent).toHaveLength(1)
  })
})

describe("a mail sent from Outlook", () => {
  it("keeps the identifier of its draft, by which it can be found", async () => {
    const { outlook, providers } = mailboxes
    const draft = await outlook().brouillonCourrier(notice)
    expect(draft).toEqual({
      brouillon: expect.any(String),
      lien: expect.any(String),
      filExterne: expect.any(String),
    })
    expect(await outlook().verifierCourrier(draft.brouillon)).toEqual({ etat: "BROUILLON" })
    // Unlike Gmail, Outlook keeps one identifier from draft to sent mail, so the messageId
    // answered is the draft's own.
    expect(await outlook().envoyerCourrier(draft.brouillon)).toEqual({ messageId: draft.brouillon })
    expect(await outlook().verifierCourrier(draft.brouillon)).toEqual({
      etat: "ENVOYE",
      messageId: draft.brouillon,
      filExterne: draft.filExterne,
      internetId: expect.any(String),
    })
    expect(providers.outlook.sent).toMatchObject([
      { subject: notice.objet, text: notice.corps, to: "jean@lot03.fr" },
    ])
    expect(await outlook().verifierCourrier("disparu")).toEqual({ etat: "INTROUVABLE" })
  })

  it("leaves once when the answer is lost and the sending asked again", async () => {
    const { outlook, providers } = mailboxes
    const { brouillon } = await outlook().brouillonCourrier(notice)
    providers.spoil(/\/send$/, "answer lost")
    await expect(outlook().envoyerCourrier(brouillon)).rejects.toThrow()
    expect(await outlook().verifierCourrier(brouillon)).toMatchObject({ etat: "ENVOYE" })
    // The second call first checks the mail, finds it sent and answers the same identifier without
    // another request to send.
    expect(await outlook().envoyerCourrier(brouillon)).toEqual({ messageId: brouillon })
    expect(providers.outlook.sent).toHaveLength(1)
  })

  it("reaches nobody whom the user took off the list of an answer", async () => {
    const { outlook, providers } = mailboxes
    // The provider's reply to all begins with both Jean and the copied address. The request names
    // Jean alone, so the draft's people must be replaced before it leaves. The subject expected
    // below is the provider's "RE: Devis", not the objet of the request.
    providers.outlook.receive({ from: "jean@lot03.fr", cc: "concurrent@lot04.fr", subject: "Devis" })
    const origine = (await outlook().boite()).elements[0]!.messageId
    const reply = lireEnvoi({ ...notice, mode: "REPONSE_TOUS", a: ["Jean <jean@lot03.fr>"], origine })
    const { brouillon } = await outlook().brouillonCourrier(reply)
    await outlook().envoyerCourrier(brouillon)
    expect(providers.outlook.sent).toMatchObject([{ to: "jean@lot03.fr", cc: "", subject: "RE: Devis" }])
  })

  // Up to 3 MiB (3,145,728 bytes) no PUT is expected. One byte more takes one PUT, and 3,276,801
  // bytes take two, so the last case also shows that the pieces are put together in order.
  it.each([
    [3 * 1024 * 1024, []],
    [3 * 1024 * 1024 + 1, ["PUT"]],
    [3_276_801, ["PUT", "PUT"]],
  ])("carries an attachment of %i bytes whole", async (size, uploads) => {
    const { outlook, providers } = mailboxes
    const { brouillon } = await outlook().brouillonCourrier(withPiece(size))
    await outlook().envoyerCourrier(brouillon)
    const [piece] = providers.outlook.sent[0]!.pieces
    expect(piece).toMatchObject({ name: "Constat été.pdf", contentType: "application/pdf" })
    expect(piece!.bytes.equals(Buffer.alloc(size, 7))).toBe(true)
    const methods = providers.requests.map((request) => request.split(" ")[0])
    expect(methods.filter((method) => method === "PUT")).toEqual(uploads)
  })

  // Each case breaks another step: the deposit is refused with a status, its request never
  // arrives, or the session answers an address in plain http, which is not accepted. The messages
  // name the attachment, so the user knows which one failed.
  it.each<[Parameters<ConnectedMailboxes["providers"]["spoil"]>, string]>([
    [[/PUT/, { status: 507 }], "Outlook : la pièce « Constat été.pdf » a été refusée au dépôt (507)"],
    [[/PUT/, "request lost"], "Outlook : la pièce « Constat été.pdf » n’a pas pu être déposée (TypeError)"],
    [
      [/createUploadSession/, { status: 200, body: { uploadUrl: "http://depot.test/1" } }],
      "Outlook : pas d’adresse de téléversement pour « Constat été.pdf »",
    ],
  ])("fails when its attachment does not arrive (%j)", async (fault, message) => {
    // An attachment of 4,000,000 bytes is over 3 MiB, so it goes through an upload session and
    // meets the fault.
    mailboxes.providers.spoil(...fault)
    await expect(mailboxes.outlook().brouillonCourrier(withPiece(4_000_000))).rejects.toThrow(message)
  })
})
