/*
 * Finds the folders of an Outlook mailbox and gives each a location such as inbox, archive or
 * trash. Well-known folders are asked by name and their identifiers kept in one map, which the
 * lookups share. The full map starts from the top-level folders, drops the excluded ones, goes
 * down through the subfolders, then sorts and cuts the list. A single folder's location is first
 * sought among the well-known ones, and the full map is built only if that fails. Requests go
 * through `immutable`, so identifiers compare equal only with others asked the same way.
 */
import { type GraphPage, graphPath, immutable } from "./graphApi.ts"
import type { MailLocation } from "./mailElement.ts"
import { hasStatus, type ProviderApi } from "./providerApi.ts"

/** The folders that the readings follow, the most useful first. */
export interface FolderMap {
  readonly dossiers: readonly FollowedFolder[]
  readonly nature: ReadonlyMap<string, MailLocation>
  /** How many more the mailbox has, and the names of some, so that the user can be told. */
  readonly nonSuivis: number
  readonly nonSuivisNoms: readonly string[]
}

export interface FollowedFolder {
  readonly id: string
  readonly nature: MailLocation
}

export interface OutlookFolders {
  /** Identifier of a well-known folder; empty when the mailbox has none. */
  idDossier(name: string): Promise<string>
  /** Undefined for a folder that is not followed. */
  natureDuDossier(id: string | undefined): Promise<MailLocation | undefined>
  carteDesDossiers(): Promise<FolderMap>
}

interface GraphFolder {
  readonly id?: string
  readonly displayName?: string
  readonly childFolderCount?: number
}

interface ListedFolder {
  readonly id: string
  readonly name: string
  readonly hasChildren: boolean
}

type PlacedFolder = ListedFolder & FollowedFolder

/**
 * The order counts: `natureDuDossier` tries these names in turn, and `carteDesDossiers` pairs keys
 * with values by position.
 */
const NATURES: Readonly<Record<string, MailLocation>> = {
  inbox: "RECEPTION",
  sentitems: "ENVOYES",
  archive: "ARCHIVE",
  deleteditems: "CORBEILLE",
  junkemail: "CORBEILLE",
}
const READ_FIRST = ["inbox", "sentitems", "archive"]
/**
 * Removed at the top level before subfolders are listed, so what they hold is not read either.
 */
const EXCLUS = ["drafts", "outbox", "scheduled", "conversationhistory", "syncissues", "searchfolders"]
const DOSSIERS_MAX = 300
const NOMS_NON_SUIVIS_MAX = 20
const FOLDER_PAGE = 100

/** Keeps the identifiers already asked: made anew for each request. */
export function outlookFolders(graph: ProviderApi): OutlookFolders {
  const wellKnown = new Map<string, string>()

  async function idDossier(name: string): Promise<string> {
    // An empty identifier, meaning no such folder, is kept too: `??` passes over undefined only,
    // so an absent folder is asked for once.
    const id = wellKnown.get(name) ?? (await askWellKnownFolder(graph, name))
    wellKnown.set(name, id)
    return id
  }

  async function idsDossiers(names: readonly string[]): Promise<string[]> {
    const ids: string[] = []
    for (const name of names) ids.push(await idDossier(name))
    return ids
  }

  async function carteDesDossiers(): Promise<FolderMap> {
    const ids = await idsDossiers(Object.keys(NATURES))
    const natures = new Map(ids.map((id, index) => [id, Object.values(NATURES)[index]!]))
    const first = await idsDossiers(READ_FIRST)
    // The positions follow `READ_FIRST`: inbox, then sent items. The archive, third, may be
    // missing without stopping the reading.
    if (!first[0] || !first[1]) {
      throw new Error("Outlook : boîte de réception ou éléments envoyés introuvables")
    }
    const excluded = await idsDossiers(EXCLUS)
    const top = (await listFolders(graph, "/me/mailFolders"))
      .filter(({ id }) => !excluded.includes(id))
      .map((folder) => ({ ...folder, nature: natures.get(folder.id) ?? "RANGE" }))
    return followedFolders(await withSubfolders(graph, top), first)
  }

  return {
    idDossier,
    carteDesDossiers,
    async natureDuDossier(id) {
      if (!id) return undefined
      // Most messages lie in a well-known folder: the whole map is read only for the others.
      for (const [name, nature] of Object.entries(NATURES)) if ((await idDossier(name)) === id) return nature
      // The map is built again at each such call: only the well-known identifiers are remembered,
      // not the folder lists. A folder beyond `DOSSIERS_MAX` gives undefined.
      return (await carteDesDossiers()).nature.get(id)
    },
  }
}

async function askWellKnownFolder(graph: ProviderApi, name: string): Promise<string> {
  try {
    const request = immutable({ path: `/me/mailFolders/${name}`, query: { $select: "id" } })
    return (await graph.ask<GraphFolder>("dossier", request)).id ?? ""
  } catch (error) {
    // Only a 404 means that the folder does not exist. Other failures must go up, or a passing
    // error would be remembered as an absent folder.
    if (hasStatus(error, 404)) return ""
    throw error
  }
}

async function listFolders(graph: ProviderApi, path: string): Promise<ListedFolder[]> {
  const folders: ListedFolder[] = []
  let request = immutable({ path, query: { $select: "id,childFolderCount,displayName", $top: FOLDER_PAGE } })
  for (;;) {
    const page: GraphPage<GraphFolder> = await graph.ask("dossiers", request)
    for (const { id, displayName: name = "", childFolderCount = 0 } of page.value ?? []) {
      if (typeof id === "string") folders.push({ id, name, hasChildren: childFolderCount > 0 })
    }
    const next = page["@odata.nextLink"]
    if (!next) return folders
    // The next link already carries the query, but not the header, so `immutable` is applied again
    // for each page.
    request = immutable({ path: next })
  }
}

/** The folders and all that they hold, level after level. */
async function withSubfolders(graph: ProviderApi, top: readonly PlacedFolder[]): Promise<PlacedFolder[]> {
  const found: PlacedFolder[] = []
  let level = top
  while (level.length > 0) {
    found.push(...level)
    const below: PlacedFolder[] = []
    for (const parent of level) {
      if (!parent.hasChildren) continue
      // What lies in a folder of the inbox was filed there.
      const nature = parent.nature === "RECEPTION" ? "RANGE" : parent.nature
      const children = await listFolders(graph, graphPath`/me/mailFolders/${parent.id}/childFolders`)
      below.push(...children.map((folder) => ({ ...folder, nature })))
    }
    level = below
  }
  return found
}

function followedFolders(found: readonly PlacedFolder[], first: readonly string[]): FolderMap {
  // Inbox, sent items and archive rank 0, 1 and 2, trash and junk with their subfolders 3, the
  // rest 4. The sort is stable, so folders of equal rank stay level by level, and the cut falls
  // first on the deepest folders of rank 4.
  const rank = ({ id, nature }: PlacedFolder) => {
    if (first.includes(id)) return first.indexOf(id)
    return first.length + (nature === "CORBEILLE" ? 0 : 1)
  }
  const sorted = found.toSorted((left, right) => rank(left) - rank(right))
  const dossiers = sorted.slice(0, DOSSIERS_MAX).map(({ id, nature }) => ({ id, nature }))
  // With 305 folders, 300 are followed, 5 are counted here and their names given; past 20, names
  // are left out but still counted.
  const others = sorted.slice(DOSSIERS_MAX)
  return {
    dossiers,
    nature: new Map(dossiers.map(({ id, nature }) => [id, nature])),
    nonSuivis: others.length,
    nonSuivisNoms: others.slice(0, NOMS_NON_SUIVIS_MAX).map(({ name }) => name || "(sans nom)"),
  }
}
