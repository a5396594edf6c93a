/*
 * Reads a Gmail mailbox in steps, each answering some elements and the cursor for the next call.
 * Without a cursor it lists the messages of the last days; a cursor in JSON resumes that listing,
 * and a plain number reads the history since that point. The listing carries its starting history
 * id in the cursor until its last page, then hands it over as the plain cursor, so the two phases
 * join without a gap. No state is kept between calls, and a cursor that cannot be used raises
 * `CurseurPerime`.
 */
import { GMAIL_MAILBOX, type GmailMessage } from "./gmailApi.ts"
import { elementsGmail, type HistoryRecord } from "./gmailHistory.ts"
import {
  CurseurPerime,
  ELEMENTS_MAX,
  JOURS_RELEVE_COMPLETE,
  type MailboxReleve,
  type MailElement,
  parseCursor,
  RELEVE_PAGE,
} from "./mailElement.ts"
import { hasStatus, type ProviderApi } from "./providerApi.ts"

const REQUETE_COMPLETE_GMAIL = `newer_than:${JOURS_RELEVE_COMPLETE}d -in:chats -in:spam -in:trash -in:drafts`
const HISTORY_ID = /^\d{1,20}$/
const LONGEST_PAGE_TOKEN = 2_000
const HISTORY_TYPES = ["messageAdded", "messageDeleted", "labelAdded", "labelRemoved"]

/** Where an unfinished reading of the last 30 days goes on, and the history to read after it. */
interface Reprise {
  readonly h: string
  readonly page: string
}

/** What changed since the cursor; without one, the messages of the last 30 days. */
export async function boiteGmail(gmail: ProviderApi, curseur?: string): Promise<MailboxReleve> {
  if (!curseur) return releveComplete(gmail)
  // A history id has only digits, so a leading brace is enough to tell an unfinished listing from
  // it.
  if (curseur.startsWith("{")) return releveComplete(gmail, lireReprise(curseur))
  if (!HISTORY_ID.test(curseur)) throw new CurseurPerime("gmail")
  return releveHistorique(gmail, curseur)
}

function lireReprise(curseur: string): Reprise {
  const { v, complete } = parseCursor(curseur)
  // `Object()` turns a null or missing `complete` into an empty object, so the destructuring
  // cannot throw and the checks below refuse the cursor.
  const { h, page }: Partial<Record<keyof Reprise, unknown>> = Object(complete)
  const valid =
    v === 2 &&
    typeof h === "string" &&
    HISTORY_ID.test(h) &&
    typeof page === "string" &&
    page !== "" &&
    page.length <= LONGEST_PAGE_TOKEN
  if (!valid) throw new CurseurPerime("gmail")
  return { h, page }
}

async function releveComplete(gmail: ProviderApi, reprise?: Reprise): Promise<MailboxReleve> {
  // Taken before the listing: the first history read afterwards holds the changes made meanwhile.
  const h = reprise?.h ?? (await currentHistoryId(gmail))
  const elements: MailElement[] = []
  let page = reprise?.page
  do {
    const answer = await listPage(gmail, page).catch((error: unknown) => {
      // A 400 is put down to the page token only when the listing was resumed from a cursor. In a
      // fresh reading it stays an ordinary error, since starting again would meet it again.
      throw reprise && hasStatus(error, 400) ? new CurseurPerime("gmail") : error
    })
    for (const { id, threadId = "" } of answer.messages ?? []) {
      if (id) elements.push({ messageId: id, threadId })
    }
    page = answer.nextPageToken
  } while (page && elements.length < ELEMENTS_MAX)

  // Only the end of the listing hands over the plain history id; until then `h` travels with the
  // page token, and `suite` asks for another call.
  if (!page) return { elements, curseur: h, complete: true }
  return { elements, curseur: JSON.stringify({ v: 2, complete: { h, page } }), complete: true, suite: true }
}

async function currentHistoryId(gmail: ProviderApi): Promise<string> {
  const { historyId = "" } = await gmail.ask<{ historyId?: string }>("getProfile", {
    path: `${GMAIL_MAILBOX}/profile`,
  })
  return String(historyId)
}

function listPage(gmail: ProviderApi, pageToken: string | undefined) {
  return gmail.ask<{ messages?: GmailMessage[]; nextPageToken?: string }>("boite (complète)", {
    path: `${GMAIL_MAILBOX}/messages`,
    query: { q: REQUETE_COMPLETE_GMAIL, maxResults: RELEVE_PAGE, pageToken },
  })
}

interface HistoryPage {
  readonly history?: readonly HistoryRecord[]
  readonly nextPageToken?: string
  readonly historyId?: string
}

/**
 * Collects whole pages of changes until none is left or `ELEMENTS_MAX` records are held, then
 * merges them. The limit counts records, so several changes to one message can give fewer
 * elements.
 */
async function releveHistorique(gmail: ProviderApi, curseur: string): Promise<MailboxReleve> {
  const records: HistoryRecord[] = []
  let page: HistoryPage = {}
  do {
    page = await gmail
      .ask<HistoryPage>("boite (historique)", {
        path: `${GMAIL_MAILBOX}/history`,
        query: {
          startHistoryId: curseur,
          historyTypes: HISTORY_TYPES,
          maxResults: RELEVE_PAGE,
          pageToken: page.nextPageToken,
        },
      })
      .catch((error: unknown) => {
        // Gmail answers 404 when the starting id is too old for its history. Other errors pass
        // unchanged, so that the caller can try the same cursor again.
        throw hasStatus(error, 404) ? new CurseurPerime("gmail") : error
      })
    records.push(...(page.history ?? []))
  } while (page.nextPageToken && records.length < ELEMENTS_MAX)

  const elements = elementsGmail(records)
  if (!page.nextPageToken) {
    // When the answer has no `historyId`, the old cursor is kept, and the next call reads from the
    // same point.
    return { elements, curseur: String(page.historyId ?? curseur), complete: false }
  }
  // Resumes by record id rather than page token, since `startHistoryId` gives what comes after it:
  // if the last record read is 600, the next call starts with the one that follows. Records
  // without an id are passed over, which can repeat a change but not miss one.
  const lastRead = records.findLast(({ id }) => id)?.id
  // Without an id there is no point to resume from, and keeping the old cursor would read the same
  // pages again on each call.
  if (!lastRead) throw new Error("Gmail : historique paginé sans identifiant d’enregistrement")
  return { elements, curseur: String(lastRead), complete: false, suite: true }
}
