import { afterEach, beforeEach, describe, expect, it } from "vitest"
import { type ConnectedMailboxes, connectedMailboxes } from "#tests/stand-ins/mail/connectedMailboxes.ts"
import { CurseurPerime } from "./mailElement.ts"

let mailboxes: ConnectedMailboxes
beforeEach(async () => void (mailboxes = await connectedMailboxes()))
afterEach(() => mailboxes.providers.stop())

const expired = new CurseurPerime("gmail")

describe("first reading of a Gmail mailbox", () => {
  it("goes through every message of the last 30 days, then on with the changes made meanwhile", async () => {
    const { gmail, providers, clock } = mailboxes
    const old = new Date(clock.now() - 31 * 24 * 3600 * 1000)
    providers.gmail.receive({ subject: "Trop ancien", date: old })
    providers.gmail.receive({ subject: "Indésirable" }, { labels: ["SPAM"] })
    const ids = Array.from({ length: 1_050 }, () => providers.gmail.receive({ text: "Bonjour" }).id)
    // Noted before the first call: the cursor that ends the whole reading must equal it, or
    // changes made during the reading would be skipped.
    const start = providers.gmail.historyId()

    const first = await gmail.boite()
    expect(first).toMatchObject({ complete: true, suite: true })
    expect(first.elements).toHaveLength(500)
    // The newest message comes first, and a full reading gives only the ids, with no state.
    expect(first.elements[0]).toEqual({ messageId: ids.at(-1), threadId: ids.at(-1) })

    const meanwhile = providers.gmail.receive({ subject: "Arrivé pendant la relève" }).id
    const second = await gmail.boite(first.curseur)
    const third = await gmail.boite(second.curseur)
    expect(third).toMatchObject({ complete: true, curseur: start })
    expect(third.suite).toBeUndefined()
    // The sets must match exactly: the old message, the spam and the one that arrived meanwhile
    // are all absent. The last of these comes with the changes below.
    const read = [first, second, third].flatMap(({ elements }) => elements.map(({ messageId }) => messageId))
    expect(new Set(read)).toEqual(new Set(ids))
    // The history id is asked for once; the later calls take it from the cursor.
    expect(providers.requests.filter((request) => request.includes("/profile"))).toHaveLength(1)

    const changes = await gmail.boite(third.curseur)
    expect(changes.elements.map(({ messageId }) => messageId)).toEqual([meanwhile])
  })

  it("starts again when Gmail refuses the page where it stopped", async () => {
    const { gmail, providers } = mailboxes
    // More than the 500 elements of one call, so that the cursor returned holds a page to resume
    // from.
    for (let count = 0; count < 600; count += 1) providers.gmail.receive({})
    const { curseur } = await gmail.boite()
    providers.gmail.expirePages()
    await expect(gmail.boite(curseur)).rejects.toThrow(expired)
  })
})

describe("changes of a Gmail mailbox", () => {
  it("are read in several calls without missing one", async () => {
    const { gmail, providers } = mailboxes
    // The mailbox is still empty, so this reading ends at once and its cursor is a plain history
    // id.
    const { curseur } = await gmail.boite()
    const ids = Array.from({ length: 620 }, () => providers.gmail.receive({}).id)
    const first = await gmail.boite(curseur)
    expect(first).toMatchObject({ complete: false, suite: true })
    expect(first.elements).toHaveLength(500)
    const second = await gmail.boite(first.curseur)
    expect(second.suite).toBeUndefined()
    // The 620 arrivals come as 500, then 120. Comparing with `ids` in order also rules out a
    // message told twice at the boundary.
    expect([...first.elements, ...second.elements].map(({ messageId }) => messageId)).toEqual(ids)
    // With nothing new, the cursor stays as it was.
    expect(await gmail.boite(second.curseur)).toMatchObject({ elements: [], curseur: second.curseur })
  })

  it("are lost when Gmail no longer goes back that far: the cursor has expired", async () => {
    const { gmail, providers } = mailboxes
    const { curseur } = await gmail.boite()
    providers.gmail.forgetHistory()
    await expect(gmail.boite(curseur)).rejects.toThrow(expired)
  })

  it("stay to be read after a failure", async () => {
    const { gmail, providers } = mailboxes
    const { curseur } = await gmail.boite()
    const { id } = providers.gmail.receive({})
    providers.spoil(/\/history/, "answer cut")
    // A cut answer says nothing about the cursor. Reporting it as expired would make the caller
    // read the whole mailbox again.
    await expect(gmail.boite(curseur)).rejects.not.toThrow(expired)
    // Gmail says "forbidden" when the quota is spent; the user's rights are not in question.
    providers.quota.gmail = 0
    await expect(gmail.boite(curseur)).rejects.toMatchObject({ status: 429 })
    providers.quota.gmail = Infinity
    // The same cursor is used after both failures, and the message that arrived before them is
    // still delivered.
    expect((await gmail.boite(curseur)).elements).toMatchObject([{ messageId: id }])
  })
})

// The cases sit just outside what is accepted: 21 digits where 20 are allowed, and a page token of
// 2,001 characters where 2,000 are.
it.each([
  ["no history id", "abc"],
  ["21 digits", "1".repeat(21)],
  ["broken JSON", "{"],
  ["an earlier form", '{"v":1,"complete":{"h":"1","page":"p"}}'],
  ["no page", '{"v":2,"complete":{"h":"1","page":""}}'],
  ["a page token too long", JSON.stringify({ v: 2, complete: { h: "1", page: "p".repeat(2_001) } })],
])("refuses a cursor with %s without asking Gmail", async (_, curseur) => {
  await expect(mailboxes.gmail.boite(curseur)).rejects.toThrow(expired)
  expect(mailboxes.providers.requests).toEqual([])
})
