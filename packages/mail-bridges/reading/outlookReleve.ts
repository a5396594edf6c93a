/*
 * Reads what changed in an Outlook mailbox through Graph's delta queries and returns it with a
 * cursor for the next call. The cursor holds one link per folder and, when the bound cut the
 * reading short, the folder to begin with next time. Folders are read one after another under a
 * shared budget, each yielding messages present and identifiers removed. Only once that pass is
 * over are the removed ones settled, by asking the mailbox where they went.
 */
import { type GraphMessage, type GraphPage, graphPath, immutable, PREFER_IMMUABLE } from "./graphApi.ts"
import {
  CurseurPerime,
  ELEMENTS_MAX,
  JOURS_RELEVE_COMPLETE,
  type MailboxReleve,
  type MailElement,
  type MailLocation,
  mergeMailElements,
  RELEVE_PAGE,
} from "./mailElement.ts"
import { ecrireCurseurOutlook, lireCurseurOutlook } from "./outlookCursor.ts"
import type { FolderMap, FollowedFolder, OutlookFolders } from "./outlookFolders.ts"
import { hasStatus, type ProviderApi } from "./providerApi.ts"

type DeltaEntry = GraphMessage & { readonly "@removed"?: unknown }

interface FolderChanges {
  readonly present: readonly MailElement[]
  readonly removed: readonly string[]
  /** Where the next reading of the folder goes on. */
  readonly link: string
  /**
   * False when the budget stopped the reading: `link` is then the next page, not yet a delta link.
   */
  readonly finished: boolean
}

/** What changed since the cursor, folder by folder; without one, the messages of the last 30 days. */
export async function boiteOutlook(
  graph: ProviderApi,
  folders: OutlookFolders,
  curseur?: string,
): Promise<MailboxReleve> {
  // Read before any request, so a refused cursor costs none.
  const cursor = curseur ? lireCurseurOutlook(curseur, graph.environment.hosts.graph) : undefined
  const map = await folders.carteDesDossiers()
  // Starts from the old links of the folders still followed: a folder not reached in this call
  // keeps its place, and one that is gone drops out of the cursor. A folder without a link is read
  // from its beginning.
  const links = new Map(
    map.dossiers.flatMap(({ id }) =>
      cursor && Object.hasOwn(cursor.liens, id) ? [[id, cursor.liens[id]!]] : [],
    ),
  )
  const present: MailElement[] = []
  const removed = new Set<string>()
  let count = 0
  let depart: string | undefined

  for (const folder of visitOrder(map.dossiers, cursor?.depart)) {
    // Reached when the previous folder ended just as the bound was met: this one has not been
    // read, so the next call begins with it.
    if (count >= ELEMENTS_MAX) {
      depart = folder.id
      break
    }
    // The budget is what remains, but pages are taken whole: with 450 counted out of 500, a page
    // of 100 brings the total to 550.
    const changes = await deltaDuDossier(graph, folder, links.get(folder.id), ELEMENTS_MAX - count).catch(
      (error: unknown) => {
        if (hasStatus(error, 404)) return undefined
        // With a cursor, 410 or 400 is taken to mean that its links are worn out, and the caller
        // must begin again without one.
        throw cursor && hasStatus(error, 410, 400) ? new CurseurPerime("outlook") : error
      },
    )
    if (!changes) {
      // Deleted meanwhile. Should it still be there at the next call, it is read from its beginning, never passed over again.
      links.delete(folder.id)
      continue
    }
    present.push(...changes.present)
    for (const id of changes.removed) removed.add(id)
    count += changes.present.length + changes.removed.length
    links.set(folder.id, changes.link)
    if (!changes.finished) {
      depart = folder.id
      break
    }
  }

  // A move shows as removed in one folder and present in another, in either order, so this waits
  // until the folders have been read. Presence wins.
  const foundElsewhere = new Set(present.map(({ messageId }) => messageId))
  const moved: MailElement[] = []
  for (const id of removed) if (!foundElsewhere.has(id)) moved.push(await ouEstLeMessage(graph, map, id))

  return {
    elements: mergeMailElements([...present, ...moved]),
    curseur: ecrireCurseurOutlook({ liens: Object.fromEntries(links), ...(depart && { depart }) }),
    complete: !cursor,
    ...(depart && { suite: true }),
    ...(map.nonSuivis > 0 && {
      dossiersNonSuivis: map.nonSuivis,
      dossiersNonSuivisNoms: map.nonSuivisNoms,
    }),
  }
}

/** Every folder once, beginning where the last call stopped: a busy folder never keeps the others waiting for ever. */
function visitOrder(folders: readonly FollowedFolder[], depart: string | undefined): FollowedFolder[] {
  // `findIndex` gives -1 when there is no `depart` or its folder is gone, and the visit then
  // begins at 0. With folders A, B, C and `depart` B, the order is B, C, A.
  const start = Math.max(
    0,
    folders.findIndex(({ id }) => id === depart),
  )
  return [...folders.slice(start), ...folders.slice(0, start)]
}

async function deltaDuDossier(
  graph: ProviderApi,
  folder: FollowedFolder,
  link: string | undefined,
  budget: number,
): Promise<FolderChanges> {
  const present: MailElement[] = []
  const removed: string[] = []
  // A link already carries its own query, so only a first request adds one.
  let request = link ? { path: link } : firstDelta(folder.id, graph.environment.clock.now())
  for (;;) {
    const page: GraphPage<DeltaEntry> = await graph.ask("delta", {
      ...request,
      // The size of a page is asked each time: without it, Graph goes back to ten messages.
      headers: { Prefer: `${PREFER_IMMUABLE}, odata.maxpagesize=${RELEVE_PAGE}` },
    })
    for (const entry of page.value ?? []) {
      if (typeof entry.id !== "string") continue
      if (entry["@removed"]) removed.push(entry.id)
      else present.push(elementPresent(folder.nature, entry.id, entry))
    }
    const end = page["@odata.deltaLink"]
    // Looked at before the budget: a folder whose last page meets the bound still counts as
    // finished.
    if (end) return { present, removed, link: end, finished: true }
    const next = page["@odata.nextLink"]
    if (!next) throw new Error("delta : ni page suivante ni lien delta")
    // Checked after a whole page has been kept, since the next link starts past it; stopping
    // midway would lose the rest of the page.
    if (present.length + removed.length >= budget) return { present, removed, link: next, finished: false }
    request = { path: next }
  }
}

function firstDelta(folderId: string, now: number) {
  const since = new Date(now - JOURS_RELEVE_COMPLETE * 24 * 60 * 60 * 1000).toISOString()
  return {
    path: graphPath`/me/mailFolders/${folderId}/messages/delta`,
    query: {
      $filter: `receivedDateTime ge ${since}`,
      $select: "id,conversationId,isRead,receivedDateTime",
    },
  }
}

/**
 * `archive` is left out for CORBEILLE, ENVOYES and RANGE: the element then says nothing about it,
 * which is not the same as false.
 */
const STATE_BY_LOCATION: Readonly<Record<MailLocation, Partial<MailElement>>> = {
  CORBEILLE: { corbeille: true, emplacement: "CORBEILLE" },
  RECEPTION: { archive: false, corbeille: false, emplacement: "RECEPTION" },
  ARCHIVE: { archive: true, corbeille: false, emplacement: "ARCHIVE" },
  ENVOYES: { corbeille: false, emplacement: "ENVOYES" },
  RANGE: { corbeille: false, emplacement: "RANGE" },
}

function elementPresent(nature: MailLocation, messageId: string, message: GraphMessage): MailElement {
  const { conversationId: threadId, isRead: lu } = message
  return {
    messageId,
    threadId: typeof threadId === "string" ? threadId : "",
    ...(typeof lu === "boolean" && { lu }),
    ...STATE_BY_LOCATION[nature],
  }
}

/** A message that left its folder was moved or deleted: only the mailbox can tell. */
async function ouEstLeMessage(graph: ProviderApi, map: FolderMap, messageId: string): Promise<MailElement> {
  try {
    const message = await graph.ask<GraphMessage>(
      "ouEstLeMessage",
      immutable({
        path: graphPath`/me/messages/${messageId}`,
        query: { $select: "id,conversationId,isRead,parentFolderId" },
      }),
    )
    // A message lying in a folder the map does not know is reported as RANGE.
    return elementPresent(map.nature.get(message.parentFolderId ?? "") ?? "RANGE", messageId, message)
  } catch (error) {
    if (hasStatus(error, 404)) return { messageId, threadId: "", supprime: true }
    // Any other failure ends the whole reading without a new cursor, so the caller's old one still
    // covers this removal.
    throw error
  }
}
