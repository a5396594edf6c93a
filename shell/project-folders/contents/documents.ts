/*
 * Reads a project document for display, or has the system open it. Both ways first go through
 * findDocument, which turns the unchecked projectId and filePath into a path by
 * exigerCheminAutorise and makes sure that a file is there. Refusals are thrown with a French
 * message.
 */
import { lstat, readFile } from "node:fs/promises"
import { basename } from "node:path"
import type { ProjectDocumentBytes } from "#common/desktop/orvelDesktop.ts"
import type { SystemServices } from "#runtime/desktopRuntime.ts"
import type { PathGuard } from "../access/projectAccess.ts"
import { isExecutable } from "./executableFiles.ts"

const OCTETS_APERCU_MAX = 64 * 1024 * 1024

export interface DocumentRequest {
  projectId: unknown
  filePath: unknown
}

export async function lireDocument(
  request: DocumentRequest,
  exigerCheminAutorise: PathGuard,
): Promise<ProjectDocumentBytes> {
  const { chemin, size } = await findDocument(request, exigerCheminAutorise)
  if (size > OCTETS_APERCU_MAX) {
    throw new Error("Ce document est trop volumineux pour être affiché ici.")
  }
  return { octets: await readFile(chemin), nom: basename(chemin), taille: size }
}

export async function ouvrirDansApplication(
  request: DocumentRequest,
  exigerCheminAutorise: PathGuard,
  system: SystemServices,
): Promise<{ ouvert: true; chemin: string }> {
  const { chemin, mode } = await findDocument(request, exigerCheminAutorise)
  // A file that could run never reaches openPath. A non-empty text from either branch becomes the
  // error; an empty answer from openPath counts as opened.
  const failure = isExecutable(chemin, mode)
    ? "il lancerait un programme au lieu de s’ouvrir."
    : await system.openPath(chemin)
  if (failure) throw new Error(`Le système n’a pas pu ouvrir ce document : ${failure}`)
  return { ouvert: true, chemin }
}

async function findDocument({ projectId, filePath }: DocumentRequest, exigerCheminAutorise: PathGuard) {
  const chemin = await exigerCheminAutorise(projectId, filePath)
  const status = await lstat(chemin).catch(() => {
    throw new Error("Ce document est introuvable sur le disque.")
  })
  // lstat does not follow links, so a path that is still a link is refused here like a folder.
  if (!status.isFile()) throw new Error("Ce chemin ne désigne pas un document.")
  return { chemin, size: status.size, mode: status.mode }
}
