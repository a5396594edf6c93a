import { afterEach, beforeEach, describe, expect, it } from "vitest"
import { type ConnectedMailboxes, connectedMailboxes } from "#tests/stand-ins/mail/connectedMailboxes.ts"
import { CurseurPerime, type MailboxReleve } from "./mailElement.ts"

let mailboxes: ConnectedMailboxes
beforeEach(async () => void (mailboxes = await connectedMailboxes()))
afterEach(() => mailboxes.providers.stop())

/**
 * Given an error object, `toThrow` compares messages, so this one instance serves for every
 * expectation.
 */
const expired = new CurseurPerime("outlook")
const boite = (curseur?: string) => mailboxes.outlook().boite(curseur)
const places = ({ elements }: MailboxReleve) => elements.map(({ emplacement }) => emplacement)

describe("reading an Outlook mailbox", () => {
  it("places the messages by their folder, and says of the first answer alone that it is complete", async () => {
    const { outlook } = mailboxes.providers
    const sites = outlook.addFolder("Chantiers", { parent: outlook.folderOf("inbox")!.id })
    const lot = outlook.addFolder("Lot 03", { parent: sites.id })
    const thrown = outlook.addFolder("Jeté", { parent: outlook.folderOf("deleteditems")!.id })
    const ignored = outlook.addFolder("Modèles", { parent: outlook.folderOf("drafts")!.id })
    for (const folder of [lot.id, "archive", thrown.id, "sentitems", "inbox", ignored.id, "drafts"]) {
      outlook.receive({}, { folder })
    }
    // A day older than the 30-day window of a first reading: were it let in, RECEPTION would
    // appear twice below.
    outlook.receive({ date: new Date(mailboxes.clock.now() - 31 * 24 * 3600 * 1000) })

    const first = await boite()
    // Seven recent messages give five places: the two in drafts and in its subfolder are not
    // reported, and the one two levels below the inbox is RANGE, not RECEPTION.
    expect(places(first)).toEqual(["RECEPTION", "ENVOYES", "ARCHIVE", "CORBEILLE", "RANGE"])
    expect(first).toMatchObject({ complete: true })
    expect(await boite(first.curseur)).toMatchObject({ elements: [], complete: false })
  })

  it("tells a moved message from a deleted one, and asks only for those not met elsewhere", async () => {
    const { outlook } = mailboxes.providers
    const [archived, deleted, hidden, read] = [1, 2, 3, 4].map(() => outlook.receive({}))
    const { curseur, elements } = await boite()
    // Pairs each stored message with its identifier by position, which holds only while the
    // reading returns them in the order they were received.
    const id = new Map(
      elements.map(({ messageId }, index) => [[archived, deleted, hidden, read][index], messageId]),
    )

    outlook.move(archived!, "archive")
    outlook.remove(deleted!)
    outlook.move(hidden!, "drafts")
    outlook.mark(read!, true)
    // Empties the record in place, so that the lookups counted below belong to the second reading
    // alone.
    mailboxes.providers.requests.length = 0
    const changes = await boite(curseur)
    expect(changes.elements).toHaveLength(4)
    expect(changes.elements).toEqual(
      expect.arrayContaining([
        expect.objectContaining({ messageId: id.get(archived), archive: true, emplacement: "ARCHIVE" }),
        { messageId: id.get(deleted), threadId: "", supprime: true },
        expect.objectContaining({ messageId: id.get(hidden), emplacement: "RANGE" }),
        expect.objectContaining({ messageId: id.get(read), lu: true, emplacement: "RECEPTION" }),
      ]),
    )
    // The archived message turns up in the archive's own changes and the read one never left, so
    // only the deleted and the hidden ones need a lookup.
    const lookups = mailboxes.providers.requests.filter((request) => request.includes("/me/messages/"))
    expect(lookups).toHaveLength(2)
  })

  it("stops at its bound, and goes on from there without keeping the other folders waiting", async () => {
    const { outlook, requests } = mailboxes.providers
    for (let count = 0; count < 1_100; count += 1) outlook.receive({}, { folder: "sentitems" })
    outlook.receive({}, { folder: "archive" })

    const first = await boite()
    expect(first.elements).toHaveLength(500)
    expect(first.suite).toBe(true)
    expect(JSON.parse(first.curseur).depart).toBe(outlook.folderOf("sentitems")!.id)
    // One request for the empty inbox, then five pages of 100 sent messages, which use up the
    // bound of 500.
    expect(requests.filter((request) => request.includes("/delta"))).toHaveLength(1 + 5)

    outlook.receive({})
    const second = await boite(first.curseur)
    const third = await boite(second.curseur)
    expect(third.suite).toBeUndefined()
    // The third call resumes in the sent folder with 1,100 - 2 × 500 = 100 left, goes on to the
    // archive and comes round to the inbox last.
    expect(places(third)).toEqual([...Array(100).fill("ENVOYES"), "ARCHIVE", "RECEPTION"])
    const all = [first, second, third].flatMap(({ elements }) => elements)
    // 1,100 sent, one archived and one received: none lost and none told twice across the three
    // calls.
    expect(new Set(all.map(({ messageId }) => messageId)).size).toBe(1_102)
  })

  it("follows 300 folders and names some of the others", async () => {
    const { outlook } = mailboxes.providers
    const parent = outlook.addFolder("Chantiers").id
    for (let count = 0; count < 344; count += 1)
      outlook.addFolder(count === 343 ? "" : `Chantier ${count}`, { parent })
    const { dossiersNonSuivis, dossiersNonSuivisNoms, curseur } = await boite()
    expect(Object.keys(JSON.parse(curseur).liens)).toHaveLength(300)
    expect(dossiersNonSuivis).toBe(50)
    // The count covers all 50 folders left out, the names only 20 of them.
    expect(dossiersNonSuivisNoms).toHaveLength(20)
  })

  it("reads anew a folder whose link Outlook no longer finds", async () => {
    const { outlook, spoil } = mailboxes.providers
    const { curseur } = await boite()
    outlook.receive({ subject: "Mise en demeure" })
    spoil(/dossier\+1=.*deltatoken/, { status: 404 }, Infinity)
    const passedOver = await boite(curseur)
    expect(passedOver.elements).toEqual([])
    // The call before dropped the refused link from its cursor, so the folder is now read from its
    // beginning and the message turns up late rather than never.
    expect(places(await boite(passedOver.curseur))).toEqual(["RECEPTION"])
  })

  it("asks for a new first reading when the links have expired", async () => {
    const { curseur } = await boite()
    mailboxes.providers.outlook.expireLinks()
    await expect(boite(curseur)).rejects.toThrow(expired)
    mailboxes.providers.spoil(/delta/, { status: 400 })
    // Without a cursor there is nothing to start afresh from, so the same kind of refusal stays
    // the provider's own error.
    await expect(boite()).rejects.not.toThrow(expired)
  })
})

it.each([
  ["in an earlier form", '{"v":1,"liens":{}}'],
  ["without links", '{"v":2}'],
  ["that leads elsewhere", '{"v":2,"liens":{"a":"https://ailleurs.test/v1.0/me"}}'],
  ["that only begins like Graph", `{"v":2,"liens":{"a":"http://127.0.0.1.ailleurs.test/"}}`],
])("refuses a cursor %s, and sends no token there", async (_, curseur) => {
  await expect(boite(curseur)).rejects.toThrow(expired)
  expect(mailboxes.providers.requests).toEqual([])
})
