import { simpleParser } from "mailparser"
import { afterEach, beforeEach, describe, expect, it } from "vitest"
import { type ConnectedMailboxes, connectedMailboxes } from "#tests/stand-ins/mail/connectedMailboxes.ts"

let mailboxes: ConnectedMailboxes
beforeEach(async () => void (mailboxes = await connectedMailboxes()))
afterEach(() => mailboxes.providers.stop())

const attachment = (filename: string) => ({ filename, mimeType: "text/plain", base64: "YQ==" })
const request = { to: "jean@lot03.fr", subject: "Réunion", body: "Bonjour,\nà mardi." }

describe("a simple draft in Gmail", () => {
  // Reads the raw text of the latest draft, so the tests see the mail as the provider received it.
  const draftedMail = () => [...mailboxes.providers.gmail.drafts.values()].at(-1)!.raw.toString()

  it("is plain text, its subject encoded", async () => {
    const { draftId, message } = await mailboxes.gmail.createDraft({ ...request, threadId: "fil" })
    expect(mailboxes.providers.gmail.drafts.has(draftId)).toBe(true)
    expect(message).toBe('Brouillon cree dans Gmail pour jean@lot03.fr. Sujet : "Réunion"')
    expect(draftedMail().split("\r\n")).toEqual([
      "To: jean@lot03.fr",
      "Subject: =?UTF-8?B?UsOpdW5pb24=?=",
      "MIME-Version: 1.0",
      "Content-Type: text/plain; charset=utf-8",
      "",
      request.body,
    ])
  })

  // Line breaks in the subject, copy address and file names try to start a `Bcc` or another
  // header. They must end up as harmless text inside the field they came with.
  it("has its attachments, and no header that a text brought along", async () => {
    const { message } = await mailboxes.gmail.createDraft({
      subject: "Plans\r\nBcc: espion@ailleurs.fr",
      cc: "a@b.fr\r\nBcc: espion@ailleurs.fr",
      body: "Voici",
      attachments: [attachment('Plan "sud".txt\r\nX: y'), attachment("C:\\plans\\")],
    })
    expect(message).toContain('. Pieces jointes : Plan "sud".txt')
    const mail = await simpleParser(draftedMail())
    // In the mail the quotes are gone and each character of the line break is a space, while the
    // summary above keeps the name as it was given.
    expect(mail.attachments.map(({ filename }) => filename)).toEqual(["Plan sud.txt  X: y", "C:\\plans\\"])
    expect(mail).toMatchObject({ text: "Voici\n", subject: "Plans  Bcc: espion@ailleurs.fr" })
    expect(mail.bcc).toBeUndefined()
    expect(draftedMail()).toContain("Content-Transfer-Encoding: 8bit")
  })
})

it("a simple draft in Outlook names the attachments that could not be joined", async () => {
  const { outlook, providers } = mailboxes
  // Only one attachment request is spoiled: the first file fails and the second still goes
  // through.
  providers.spoil(/attachments/, { status: 413 })
  const attachments = [attachment("lourd.txt"), attachment("plan.txt")]
  const { draftId, message } = await outlook().createDraft({ ...request, attachments })
  expect(message).toBe(
    'Brouillon cree dans Outlook pour jean@lot03.fr. Sujet : "Réunion". Pieces jointes : plan.txt. NON jointes (echec) : lourd.txt',
  )
  // The draft stays sendable after a failed attachment, and what leaves holds only the file that
  // was joined.
  expect(await outlook().sendDraft(draftId)).toEqual({
    success: true,
    message: "Email envoye depuis Outlook.",
  })
  expect(providers.outlook.sent).toMatchObject([
    { to: request.to, text: request.body, pieces: [{ name: "plan.txt" }] },
  ])
})

// The time limit applies to the whole drafting. Once it has run out during the first attachment,
// the loop must not go on to the second.
it("a draft given up gets no further attachment", async () => {
  const { outlook, providers, letExpire } = mailboxes
  providers.spoil(/attachments/, { delay: 40 })
  const attachments = [attachment("a.txt"), attachment("b.txt")]
  // The expectation is set up before the time runs out, so that the rejection already has a
  // handler when it comes.
  const drafting = expect(outlook().createDraft({ ...request, attachments })).rejects.toThrow(
    "Outlook API timeout (15s) — createDraft. Le brouillon existe peut-être",
  )
  await letExpire(/attachments/)
  await drafting
  // A real pause, longer than the 40 given as delay, so that a second attachment request would
  // have had time to appear.
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(providers.requests.filter((line) => line.includes("/attachments"))).toHaveLength(1)
})

describe.each(["gmail", "outlook"] as const)("sending a simple draft from %s", (provider) => {
  const mailbox = () => (provider === "gmail" ? mailboxes.gmail : mailboxes.outlook())
  const sentCount = () => mailboxes.providers[provider].sent.length

  it("succeeds when the mail left, though the answer was lost", async () => {
    const { draftId } = await mailbox().createDraft(request)
    // The provider does send here, and only its answer goes missing; success must come from
    // looking the mail up.
    mailboxes.providers.spoil(/\/send$/, "answer lost")
    expect(await mailbox().sendDraft(draftId)).toMatchObject({ success: true })
    // Exactly one: the lookup must not have led to a second sending.
    expect(sentCount()).toBe(1)
  })

  it("says that the mail may have left when nobody can tell", async () => {
    const { draftId } = await mailbox().createDraft(request)
    mailboxes.providers.spoil(/\/send$/, "no answer")
    // One pattern for both providers' searches. With the lookup failing too, neither answer
    // settles the matter and the doubt has to reach the caller.
    mailboxes.providers.spoil(/rfc822msgid|internetMessageId eq/, { status: 503 })
    const sending = expect(mailbox().sendDraft(draftId)).rejects.toThrow(
      /API timeout \(15s\) — sendDraft\. Le mail est peut-être parti/,
    )
    await mailboxes.letExpire(/\/send$/)
    await sending
  })

  it("says plainly that nothing left when the provider refused", async () => {
    const { draftId } = await mailbox().createDraft(request)
    mailboxes.providers.spoil(/\/send$/, { status: 400, body: { error: { message: "Recipient refused" } } })
    // The anchors prove that no advice about a possibly sent mail was added to the provider's own
    // message.
    await expect(mailbox().sendDraft(draftId)).rejects.toThrow(/^Recipient refused$/)
    // An unknown draft keeps its 404, since a clear refusal is passed on unwrapped.
    await expect(mailbox().sendDraft("disparu")).rejects.toMatchObject({ status: 404 })
    expect(sentCount()).toBe(0)
  })
})
