/*
 * Copies a batch of files into one folder that the guard has accepted, and reports the fate of
 * each. The destination and the number of files are checked first, and a failure there rejects the
 * call before anything is copied. After that, each file yields either its new name and path or a
 * key of `REFUS`, so one refusal does not stop the rest.
 */
import { stat } from "node:fs/promises"
import { basename, dirname, isAbsolute, join } from "node:path"
import type { DepositResult } from "#common/desktop/orvelDesktop.ts"
import type { PathGuard } from "../access/projectAccess.ts"
import { reel } from "../realPath.ts"
import { markName } from "../placement/fileNames.ts"
import { publierSansEcraser } from "../placement/publierSansEcraser.ts"
import { copierTemporaire, retirerTemporaire } from "../placement/temporaryFile.ts"

const OCTETS_MAX = 200 * 1024 * 1024
const FICHIERS_MAX = 50
const SUFFIXES_MAX = 99

const REFUS = {
  introuvable: "introuvable",
  dossier: "c’est un dossier : déposez des fichiers",
  volumineux: "trop volumineux (200 Mo au plus)",
  dejaLa: "il est déjà dans ce dossier",
  nom: "trop de fichiers portent déjà ce nom",
  copie: "la copie a échoué",
}

export interface DepositRequest {
  projectId: unknown
  dossier: unknown
  /** Born of a real gesture: the bridge works them out from the files dropped or pasted. */
  chemins: string[]
}

/** Copies files into a folder of the project, never over another. */
export async function deposer(
  { projectId, dossier, chemins }: DepositRequest,
  exigerCheminAutorise: PathGuard,
): Promise<Omit<DepositResult, "sansChemin">> {
  const destination = await exigerCheminAutorise(projectId, dossier)
  if (!(await stat(destination)).isDirectory()) {
    throw new Error("Dépôt refusé : la destination n’est pas un dossier")
  }
  if (chemins.length > FICHIERS_MAX) {
    throw new Error(`Dépôt refusé : ${FICHIERS_MAX} fichiers au plus à la fois`)
  }

  const deposes: DepositResult["deposes"] = []
  const refuses: DepositResult["refuses"] = []
  // One at a time, so both lists keep the order of `chemins`.
  for (const source of chemins) {
    const outcome = await copyInto(destination, source)
    // An object is a finished copy; a string is the key of the reason.
    if (typeof outcome === "object") deposes.push(outcome)
    else refuses.push({ nom: basename(source) || "fichier", raison: REFUS[outcome] })
  }
  return { dossier: destination, deposes, refuses }
}

async function copyInto(
  destination: string,
  source: string,
): Promise<{ nom: string; chemin: string } | keyof typeof REFUS> {
  const name = basename(source)
  // A relative path would be resolved against the folder of the process, and `/` leaves no name to
  // give the copy.
  if (!isAbsolute(source) || name === "") return "introuvable"
  try {
    const status = await stat(source)
    if (!status.isFile()) return "dossier"
    if (status.size > OCTETS_MAX) return "volumineux"
    // Both sides are real paths, so a link to a file that already lies in the destination is
    // recognised too.
    if (dirname(await reel(source)) === destination) return "dejaLa"
  } catch {
    return "introuvable"
  }

  let temporary: string | null = null
  try {
    // The content is copied once, under a temporary name, and only the publication is tried again
    // for each candidate name.
    temporary = await copierTemporaire(destination, source)
    // The first try keeps the name as it is. If `plan.pdf` and `plan (2).pdf` are taken, the third
    // try gives `plan (3).pdf`; after 99 tries the file is refused.
    for (let n = 1; n <= SUFFIXES_MAX; n += 1) {
      const nom = n === 1 ? name : markName(name, String(n))
      const chemin = join(destination, nom)
      if (await publierSansEcraser(temporary, chemin)) return { nom, chemin }
    }
    return "nom"
  } catch {
    return "copie"
  } finally {
    // Runs on success, refusal and error alike; null means that no temporary copy was obtained.
    if (temporary) await retirerTemporaire(temporary)
  }
}
