/*
 * Asks the local backend for one project and reduces the reply to a list of folder paths.
 * Transport errors, refusals, unreadable JSON and unexpected shapes each become a rejection with a
 * message for the user. An empty list is therefore returned only when the reply carries the
 * requested id.
 */
import { json } from "node:stream/consumers"
import { callBackend, type LocalBackend } from "../backendCalls.ts"
import { failureText } from "../failureText.ts"

const DELAI_SERVEUR_MS = 8000

/**
 * The folders that the backend records for a project, as it writes them. A doubtful answer is a failure, never a project
 * without folders: that would withdraw every approval.
 */
export async function lireDossiersDuServeur(
  backend: LocalBackend,
  projectId: string,
  jeton: unknown,
): Promise<string[]> {
  const path = `/api/moex/projects/${encodeURIComponent(projectId)}`
  const answer = await callBackend(backend, { path, jeton, patience: DELAI_SERVEUR_MS }).catch(
    (error: unknown) => {
      throw notVerified(` : ${failureText(error)}`)
    },
  )
  if (answer.status === 401) {
    throw new Error("Votre session a expiré : reconnectez-vous pour retrouver les fichiers du projet.")
  }
  if (!answer.isSuccess) throw notVerified(` (${answer.status}).`)

  const body: unknown = await json(answer.body).catch(() => {
    throw notVerified(" : réponse illisible")
  })
  const { data } = (body ?? {}) as { data?: unknown }
  // The project may come wrapped in `data` or bare. A null body passes through as null and fails
  // the id check below.
  const project = (data && typeof data === "object" ? data : body) as Record<string, unknown> | null
  if (project?.id !== projectId) throw notVerified(" : réponse inattendue")

  // Once the id has matched, an absent or null list counts as no folders, while a lone string is
  // refused.
  const folders = project.workingFolders ?? []
  if (!Array.isArray(folders)) throw notVerified(" : format inattendu")
  return folders.filter((folder) => typeof folder === "string" && folder !== "")
}

function notVerified(detail: string): Error {
  return new Error(`Les dossiers du projet n’ont pas pu être vérifiés${detail}`)
}
