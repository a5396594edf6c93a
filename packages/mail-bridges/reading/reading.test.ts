import { afterEach, beforeEach, describe, expect, it } from "vitest"
import { type ConnectedMailboxes, connectedMailboxes } from "#tests/stand-ins/mail/connectedMailboxes.ts"

let mailboxes: ConnectedMailboxes
beforeEach(async () => void (mailboxes = await connectedMailboxes()))
afterEach(() => mailboxes.providers.stop())

/**
 * The content is four bytes long, hence the `size: 4` expected further on.
 */
const plan = { name: "Plan réservations.pdf", type: "application/pdf", content: Buffer.from("plan") }
/**
 * The recipient's quoted name contains a comma: splitting the header at commas would make two
 * recipients of one.
 */
const mail = {
  from: "Jean Dupont <jean@lot03.fr>",
  to: '"Martin, Anne" <anne@moe.fr>',
  subject: "Réservations du lot 03",
  text: "Bonjour,\nvoici le plan.",
  date: new Date("2026-03-02T10:00:00Z"),
  messageId: "<1@lot03.fr>",
  attachments: [plan],
}

describe("one message", () => {
  it("reads whole from Gmail, with its attachment", async () => {
    const { gmail, providers } = mailboxes
    // INBOX gives the place RECEPTION and UNREAD gives `lu: false`; `Label_4` leaves no trace in
    // the message read.
    const { id } = providers.gmail.receive(mail, { labels: ["INBOX", "UNREAD", "Label_4"] })
    const message = await gmail.lireMessage(id)
    expect(message).toEqual({
      messageId: id,
      threadId: id,
      from: mail.from,
      subject: mail.subject,
      date: "2026-03-02T10:00:00.000Z",
      body: mail.text,
      pieces: [expect.objectContaining({ filename: plan.name, mimeType: plan.type, size: 4 })],
      to: [mail.to],
      cc: [],
      lu: false,
      archive: false,
      emplacement: "RECEPTION",
      corbeille: false,
      envoye: false,
      internetId: mail.messageId,
    })
    const { attachmentId } = message.pieces[0]!
    // Gmail's attachments come in the URL form of base64, without padding: `cGxhbg` for these four
    // bytes.
    const data = plan.content.toString("base64url")
    expect(await gmail.getAttachment(id, attachmentId)).toEqual({
      filename: plan.name,
      mimeType: plan.type,
      data,
    })
    // The name and type come from the full message. When that cannot be read, the content is still
    // delivered, under an empty name and a general type.
    providers.spoil(/format=full/, { status: 500 })
    expect(await gmail.getAttachment(id, attachmentId)).toEqual({
      filename: "",
      mimeType: "application/octet-stream",
      data,
    })
    await expect(gmail.lireMessage("disparu")).rejects.toMatchObject({ status: 404 })
  })

  it("reads whole from Outlook under the lasting identifiers, in as few requests as its folder allows", async () => {
    const { outlook, providers } = mailboxes
    const sites = providers.outlook.addFolder("Chantiers", {
      parent: providers.outlook.folderOf("inbox")!.id,
    })
    const stored = providers.outlook.receive({ ...mail, to: "anne@moe.fr" })
    // The identifier is taken from `boite`, which asks Graph for immutable ones; that is why it
    // still works after the two moves at the end of the test.
    const id = (await outlook().boite()).elements[0]!.messageId

    // Leaves only the requests of the next call to be counted.
    providers.requests.length = 0
    const message = await outlook().lireMessageCourrier(id)
    expect(providers.requests).toHaveLength(3)
    expect(message).toEqual({
      messageId: id,
      threadId: stored.conversationId,
      from: mail.from,
      subject: mail.subject,
      date: "2026-03-02T10:00:00.000Z",
      body: mail.text,
      pieces: [expect.objectContaining({ filename: plan.name, mimeType: plan.type, size: 4 })],
      to: ["anne@moe.fr"],
      cc: [],
      lu: false,
      archive: false,
      emplacement: "RECEPTION",
      corbeille: false,
      envoye: false,
      internetId: mail.messageId,
    })
    // Standard base64 here, padding included (`cGxhbg==`), unlike the Gmail side.
    expect(await outlook().pieceCourrier(id, message.pieces[0]!.attachmentId)).toEqual({
      filename: plan.name,
      mimeType: plan.type,
      data: plan.content.toString("base64"),
    })

    providers.outlook.move(stored, sites.id)
    // A subfolder of the inbox is not the inbox: the message is RANGE, yet not archived.
    expect(await outlook().lireMessageCourrier(id)).toMatchObject({ emplacement: "RANGE", archive: false })
    providers.outlook.move(stored, "sentitems")
    expect(await outlook().lireMessageCourrier(id)).toMatchObject({ emplacement: "ENVOYES", envoye: true })
  })

  it("reads from Outlook under the ordinary identifiers of a listing", async () => {
    const { outlook, providers } = mailboxes
    providers.outlook.receive(mail)
    const [entry] = await outlook().listerReleve("from:jean received>=2026-03-01")
    const { messageId } = entry!
    const message = await outlook().lireMessage(messageId)
    // This reading gives the bare address, where `lireMessageCourrier` keeps the display name.
    expect(message).toMatchObject({ messageId, from: "jean@lot03.fr", body: mail.text })
    // Pins the short form of a message: adding a field to it, such as the read state or the
    // folder, breaks this test.
    expect(Object.keys(message)).toHaveLength(7)
    expect(await outlook().getAttachment(messageId, message.pieces[0]!.attachmentId)).toEqual({
      filename: plan.name,
      mimeType: plan.type,
      size: 4,
      contentBase64: plan.content.toString("base64"),
    })
    // The two kinds of identifier are not interchangeable: one from a listing is not found where a
    // lasting one is expected.
    await expect(outlook().lireMessageCourrier(messageId)).rejects.toMatchObject({ status: 404 })
  })
})

describe("a long thread", () => {
  // Numbered from 1, so that a body tells its place in the thread.
  const texts = (count: number) => Array.from({ length: count }, (_, index) => `Message ${index + 1}`)

  // Twenty messages are kept. Of 25, the first 5 go and Message 6 leads; of 21, one goes and the
  // notice turns singular; at exactly 20 there is neither a notice nor a count. The notice is put
  // in front of the first body kept.
  it.each([
    [
      25,
      5,
      "[Fil coupé par Orvel : les 5 messages précédents ne sont pas affichés ; ils restent dans votre messagerie.]\n\nMessage 6",
    ],
    [
      21,
      1,
      "[Fil coupé par Orvel : le message précédent n’est pas affiché ; il reste dans votre messagerie.]\n\nMessage 2",
    ],
    [20, undefined, "Message 1"],
  ])("of %i messages keeps its end on Gmail", async (count, messagesOmis, firstBody) => {
    const { gmail, providers } = mailboxes
    for (const text of texts(count)) providers.gmail.receive({ subject: text, text }, { threadId: "fil" })
    const thread = await gmail.readThread("fil")
    expect(thread.messages).toHaveLength(20)
    // The subject still comes from the first message of the thread, even when that message is
    // among those left out.
    expect(thread).toMatchObject({ threadId: "fil", subject: "Message 1" })
    expect(thread.messagesOmis).toBe(messagesOmis)
    expect(thread.messages[0]!.body).toBe(firstBody)
  })

  it("keeps its beginning on Outlook", async () => {
    const { outlook, providers, clock } = mailboxes
    // An apostrophe ends a string in an OData filter unless it is doubled, so this identifier also
    // tries how it is written into a request.
    const conversationId = "l'appel d'offres"
    for (const text of texts(25)) {
      // Puts a minute between the messages, so that sorting them by time leaves no ties.
      clock.advance(60_000)
      providers.outlook.receive(
        { subject: text, html: `<p>${text}</p>`, to: "a@b.fr, c@d.fr" },
        { conversationId },
      )
    }
    const thread = await outlook().readThread(conversationId)
    expect(thread.subject).toBe("Message 1")
    // The first twenty are kept here, where Gmail keeps the last twenty, and the HTML paragraphs
    // come back as plain text.
    expect(thread.messages.map(({ body }) => body)).toEqual(texts(20))
    expect(thread.messages[0]).toMatchObject({ from: "anne.martin@outlook.test", to: "a@b.fr, c@d.fr" })
  })
})

describe("searching", () => {
  it("summarises at most twenty messages, and leaves out the one that cannot be read", async () => {
    const { gmail, outlook, providers } = mailboxes
    // Thirty on each side, more than the twenty a search will summarise, and texts of 250
    // characters, longer than a snippet.
    for (let count = 0; count < 30; count += 1) {
      providers.gmail.receive({ ...mail, text: "x".repeat(250) })
      providers.outlook.receive({ ...mail, text: "x".repeat(250) })
    }
    // Ten is the number returned when the caller names none.
    expect(await gmail.searchEmails("subject:réservations")).toHaveLength(10)
    providers.spoil(/metadata/, { status: 404 })
    const [gmailHits, outlookHits] = [
      await gmail.searchEmails("from:jean", 50),
      await outlook().searchEmails('subject:"Réservations du lot"', 50),
    ]
    // Fifty were asked for and twenty looked at. Gmail loses the one whose metadata answered 404
    // and does not fetch another in its place.
    expect([gmailHits.length, outlookHits.length]).toEqual([19, 20])
    expect(gmailHits[0]).toMatchObject({ from: mail.from, to: mail.to, subject: mail.subject })
    expect(outlookHits[0]).toMatchObject({ from: "jean@lot03.fr", snippet: "x".repeat(200) })
  })

  it("does not take a mailbox out of reach for one without results", async () => {
    const { gmail, providers } = mailboxes
    providers.gmail.receive(mail)
    // Unlike a 404, which concerns one message, a 503 speaks of the provider: it must reach the
    // caller, as an empty list would read as "nothing found".
    providers.spoil(/metadata/, { status: 503 })
    await expect(gmail.searchEmails("lot")).rejects.toMatchObject({ status: 503 })
  })

  it("lists identifiers up to the bound", async () => {
    const { gmail, outlook, providers } = mailboxes
    // Twenty more than the highest number a listing returns.
    for (let count = 0; count < 220; count += 1) {
      providers.gmail.receive(mail)
      providers.outlook.receive(mail)
    }
    expect(await gmail.listerReleve("lot", 150)).toHaveLength(150)
    // 150 is asked as a page of 100 and one of 50. The check covers every request so far, so it
    // has to stand before the other listings.
    expect(providers.requests.map((request) => /maxResults=(\d+)/.exec(request)?.[1])).toEqual(["100", "50"])
    expect(await gmail.listerReleve("lot", 1_000)).toHaveLength(200)
    // Counting distinct identifiers shows that successive pages do not repeat a message.
    expect(new Set((await outlook().listerReleve("lot", 120)).map(({ messageId }) => messageId)).size).toBe(
      120,
    )
    expect(await outlook().listerReleve("lot")).toHaveLength(200)
  })
})

it("lists labels and folders", async () => {
  const { gmail, outlook, providers } = mailboxes
  providers.gmail.userLabels.set("Label_1", "Lot 03")
  providers.outlook.receive(mail)
  expect(await gmail.listLabels()).toContainEqual({ id: "Label_1", name: "Lot 03" })
  expect(await outlook().listFolders()).toContainEqual(
    expect.objectContaining({ name: "Boîte de réception", type: "folder", messageCount: 1 }),
  )
})

describe("filing a thread", () => {
  it("changes the labels of the whole Gmail thread in one request", async () => {
    const { gmail, providers } = mailboxes
    const messages = [1, 2].map(() => providers.gmail.receive(mail, { threadId: "fil" }))
    // A function, so that each call copies the labels as they stand at that moment.
    const labels = () => messages.map((message) => [...message.labels])
    await gmail.modifierFil("fil", { lu: true, archive: true })
    // On Gmail, reading takes away UNREAD and archiving takes away INBOX, on both messages of the
    // thread.
    expect(labels()).toEqual([[], []])
    await gmail.modifierFil("fil", { lu: false, archive: false })
    expect(labels()).toEqual([
      ["UNREAD", "INBOX"],
      ["UNREAD", "INBOX"],
    ])
    await gmail.modifierFil("fil", {})
    // One request for each of the two real changes; the empty one sent nothing.
    expect(providers.requests).toHaveLength(2)
  })

  it("moves only what lies in Outlook’s inbox, and asks only for what changes", async () => {
    const { outlook, providers } = mailboxes
    const conversationId = "l'avenant"
    // The sent message starts out read, so neither part of the change below concerns it.
    const [received, sent] = ["inbox", "sentitems"].map((folder) =>
      providers.outlook.receive(mail, { folder, conversationId, isRead: folder === "sentitems" }),
    )
    const nameOf = (id: string) => providers.outlook.folders.get(id)!.wellKnown
    await outlook().modifierFil(conversationId, { lu: true, archive: true })
    expect([received!, sent!].map(({ folder, isRead }) => [nameOf(folder), isRead])).toEqual([
      ["archive", true],
      ["sentitems", true],
    ])
    // The received message accounts for both changes, being marked as read and moved; the sent one
    // costs none.
    expect(providers.requests.filter((request) => !request.startsWith("GET"))).toHaveLength(2)
    // Undoing the archiving brings the message back from the archive to the inbox.
    await outlook().modifierFil(conversationId, { archive: false })
    expect(nameOf(received!.folder)).toBe("inbox")
  })
})

describe("a provider that does not answer", () => {
  // The readings are wrapped in functions because this table is built before `beforeEach` has
  // filled `mailboxes`.
  it.each([
    ["gmail", () => mailboxes.gmail.lireMessage("m"), "Gmail API timeout (15s) — lireMessage"],
    ["graph", () => mailboxes.outlook().lireMessage("m"), "Outlook API timeout (15s) — lireMessage"],
  ])("is given up after 15 seconds (%s)", async (provider, read, message) => {
    mailboxes.providers.spoil(/messages/, "no answer")
    // The expectation is attached before time runs out; otherwise the rejection could come while
    // nobody is handling it.
    const reading = expect(read()).rejects.toThrow(message)
    await mailboxes.letExpire(new RegExp(provider))
    await reading
  })

  it("is asked nothing more of an operation that was given up", async () => {
    const { gmail, providers, letExpire } = mailboxes
    for (let count = 0; count < 5; count += 1) providers.gmail.receive(mail)
    providers.spoil(/metadata/, "no answer")
    const search = expect(gmail.searchEmails("lot")).rejects.toThrow("searchEmails")
    await letExpire(/metadata/)
    await search
    // A real pause, not one of the mailbox clock: it gives a stray request time to leave before
    // the count.
    await new Promise((resolve) => setTimeout(resolve, 30))
    // The list and the first message's metadata. The other four messages are never asked for,
    // since the operation had already expired.
    expect(providers.requests).toHaveLength(2)
  })
})
