import type { Dir, Dirent } from "node:fs"
import { opendir, stat } from "node:fs/promises"
import type { FolderEntry, FolderListing } from "#common/desktop/orvelDesktop.ts"
import type { PathGuard } from "../access/projectAccess.ts"
import { insideOf, reel, sousRacine } from "../realPath.ts"

const PROFONDEUR_MAX = 6
const ENTREES_MAX = 2000
const LACUNES_MAX = 20
const IGNORES = new Set([".git", "node_modules", ".DS_Store", "$RECYCLE.BIN", ".Trash"])
const PROBES_AT_ONCE = 8

export interface ListingRequest {
  projectId: unknown
  racine: unknown
  /** Makes the listing a page of the folder, this many levels deep; without it, all six levels are walked. */
  profondeur?: unknown
  /** Where the page starts: the `suite` of the one before. */
  depuis?: unknown
}

/** What a folder holds, within one budget of entries read; `lacunes` names what was left unseen. */
export async function lister(
  request: ListingRequest,
  exigerCheminAutorise: PathGuard,
): Promise<FolderListing> {
  const racine = await exigerCheminAutorise(request.projectId, request.racine)
  const depth = positive(request.profondeur)
  const isPage = depth > 0
  const limit = isPage ? Math.min(depth, PROFONDEUR_MAX) : PROFONDEUR_MAX
  const skipped = isPage ? positive(request.depuis) : 0
  const lacunes = new Set<string>()
  let budget = ENTREES_MAX
  let suite: number | null = null

  const note = (gap: string) => {
    if (lacunes.size < LACUNES_MAX) lacunes.add(gap)
  }

  async function parcourir(folder: string, level: number): Promise<FolderEntry[]> {
    const entries: FolderEntry[] = []
    const probes: Promise<void>[] = []
    const inside = insideOf(folder)
    const start = level === 1 ? skipped : 0
    let position = 0
    let handle: Dir | null = null
    try {
      // The folder may hold hundreds of thousands: the system hands over what may be taken, and one more to tell the end.
      handle = await opendir(folder, { bufferSize: budget + 1 })
      for (let entry = await handle.read(); entry; entry = await handle.read()) {
        if (budget === 0) {
          if (isPage && level === 1) suite = position
          else note("plafond d’entrées atteint")
          break
        }
        position += 1
        if (position <= start) continue
        budget -= 1
        if (entry.name.startsWith(".") || IGNORES.has(entry.name)) continue

        const found = isPlain(entry)
          ? toEntry(entry.name, inside + entry.name, entry.isDirectory())
          : await follow(entry.name, inside + entry.name, racine)
        if (!found) continue
        entries.push(found)
        if (found.type === "fichier") continue
        if (level < limit) {
          found.enfants = await parcourir(found.chemin, level + 1)
          found.aDesEnfants = found.enfants.length > 0
        } else {
          probes.push(probe(found))
          if (probes.length === PROBES_AT_ONCE) await Promise.all(probes.splice(0))
        }
      }
    } catch {
      note(`dossier illisible : ${folder}`)
    } finally {
      await handle?.close()
    }
    await Promise.all(probes)
    return entries
  }

  /** Tells whether a folder that is not walked holds anything. */
  async function probe(folder: FolderEntry & { type: "dossier" }): Promise<void> {
    try {
      for await (const _entry of await opendir(folder.chemin, { bufferSize: 1 })) {
        folder.aDesEnfants = true
        break
      }
    } catch {
      note(`dossier illisible : ${folder.chemin}`)
    }
    if (folder.aDesEnfants && limit === PROFONDEUR_MAX)
      note(`profondeur maximale atteinte : ${folder.chemin}`)
  }

  const entrees = await parcourir(racine, 1)
  return { racine, entrees, complet: lacunes.size === 0, lacunes: [...lacunes], suite }
}

/** The number when it is whole and above zero, else zero. */
function positive(value: unknown): number {
  return Number.isInteger(value) ? Math.max(0, value as number) : 0
}

/** An entry whose real path is its folder's and its name: no link, and a name that the system could decode. */
function isPlain(entry: Dirent): boolean {
  return !entry.isSymbolicLink() && !entry.name.includes("\uFFFD")
}

/** What a link leads to, as long as that stays in the folder asked for. */
async function follow(nom: string, link: string, racine: string): Promise<FolderEntry | null> {
  try {
    const chemin = await reel(link)
    return sousRacine(chemin, racine) ? toEntry(nom, chemin, (await stat(chemin)).isDirectory()) : null
  } catch {
    return null
  }
}

function toEntry(nom: string, chemin: string, isFolder: boolean): FolderEntry {
  return isFolder
    ? { nom, chemin, type: "dossier", enfants: [], aDesEnfants: false }
    : { nom, chemin, type: "fichier" }
}
