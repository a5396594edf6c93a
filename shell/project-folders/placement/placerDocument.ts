/*
 * Places one delivered document in a folder under the root. The content goes first to a temporary
 * file in that same folder, which is flushed, read back and compared with the announced size and
 * hash. Only then does `findName` try names, until one is free or already holds this content. The
 * temporary file is removed whether this succeeds or fails.
 */
import { mkdir } from "node:fs/promises"
import { join } from "node:path"
import type { NameCollision } from "#common/desktop/orvelDesktop.ts"
import { failAs, failureText } from "../failureText.ts"
import { type FileContent, memeContenu, relire } from "./fileContent.ts"
import { nomVariante } from "./fileNames.ts"
import { publierSansEcraser, sameLookingPaths } from "./publierSansEcraser.ts"
import { cibleSousRacine, sousDossierAutorise } from "./targets.ts"
import { ecrireTemporaire, retirerTemporaire, viderSurDisque } from "./temporaryFile.ts"

/**
 * Variants after the plain name, so at most 51 names are tried.
 */
const MAX_VARIANTES = 50

export interface DocumentToPlace {
  /** A real path. */
  racine: string
  /** A folder under the root, made when it is missing. */
  dossierDemande?: string
  nom: string
  octets: number
  sha256: string
  contenu: AsyncIterable<Uint8Array>
}

export interface Placement {
  chemin: string
  collision?: NameCollision
}

/**
 * Writes a document into the user's folder, beside whatever is there. It is read back from the disk before it gets its
 * name, so that no file of that name is ever half there. Delivered again, it is recognised by its content.
 */
export async function placerDocument(document: DocumentToPlace): Promise<Placement> {
  const { racine, dossierDemande, nom, contenu } = document
  const folder = dossierDemande ? await createFolder(racine, dossierDemande) : racine
  // Checked before a byte is written; `findName` checks again for each name, as the folder may
  // change meanwhile.
  if (!(await cibleSousRacine(folder, nom))) throw new Error("chemin de destination hors du dossier autorisé")

  // Stays outside the `try`: when writing fails, `ecrireTemporaire` removes its own file.
  const temporary = await ecrireTemporaire(folder, contenu).catch(failAs("écriture impossible"))
  try {
    const flushed = viderSurDisque(temporary).catch(failAs("écriture impossible"))
    await Promise.all([flushed, verify(temporary, document)])
    const placement = await findName(temporary, folder, document).catch(failAs("publication impossible"))
    if (!placement) throw new Error("aucun nom libre dans le dossier autorisé")
    return placement
  } finally {
    // After a link, this removes the second name of the same file; after a rename the path is gone
    // already, which `force` accepts.
    await retirerTemporaire(temporary)
  }
}

async function createFolder(racine: string, demande: string): Promise<string> {
  const folder = await sousDossierAutorise(racine, demande)
  if (!folder) {
    throw new Error("le dossier demandé est hors de la racine autorisée ; aucun fichier déposé ailleurs")
  }
  await mkdir(folder, { recursive: true }).catch(failAs("impossible de créer le dossier demandé"))
  return folder
}

async function verify(path: string, { octets, sha256 }: FileContent): Promise<void> {
  const found = await relire(path).catch((error: unknown) => {
    throw new Error(`livraison invérifiable : ${failureText(error)} — le fichier a été retiré`)
  })
  // Size comes first, so that a truncated document is reported as such and not as corrupt.
  if (found.octets !== octets) {
    throw new Error(
      `livraison invérifiable : ${found.octets} octets pour ${octets} attendus — le fichier a été retiré`,
    )
  }
  if (found.sha256 !== sha256) {
    throw new Error(`octets corrompus : empreinte ${found.sha256}, attendue ${sha256}`)
  }
}

async function findName(
  temporary: string,
  folder: string,
  document: DocumentToPlace,
): Promise<Placement | null> {
  const existant = join(folder, document.nom)
  for (let n = 0; n <= MAX_VARIANTES; n += 1) {
    const chemin = await cibleSousRacine(folder, n === 0 ? document.nom : nomVariante(document.nom, n))
    // A link under this name costs only this turn: the next variant is tried.
    if (!chemin) continue
    const placedAt = (path: string): Placement =>
      n === 0 ? { chemin: path } : { chemin: path, collision: { existant, ecritSous: path } }
    if (await publierSansEcraser(temporary, chemin)) return placedAt(chemin)
    // A taken name may hold an earlier delivery of this document, perhaps with its accents in the
    // other form; that path is then the answer, and no second copy is made.
    for (const holder of sameLookingPaths(chemin)) {
      if (await memeContenu(holder, document)) return placedAt(holder)
    }
  }
  return null
}
