import type { Operation, Typologie } from "#common/projects/project.ts"
import { authFetch } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"

export interface OperationForm {
  nom: string
  localisation: string
  typologie: Typologie
}

export const EMPTY_FORM: OperationForm = { nom: "", localisation: "", typologie: "LOGEMENT_COLLECTIF" }

/**
 * Creates the site sheet of a project, with a project of its own unless `projetId` names one. Answers its id, when told;
 * rejects with the sentence to show.
 */
export async function createOperation(form: OperationForm, projetId?: string): Promise<string | undefined> {
  const operation = { ...form, nom: form.nom.trim(), localisation: form.localisation.trim() }
  if (!operation.nom || !operation.localisation) throw new Error("Nom et localisation requis.")
  const response = await authFetch(`${backendBaseUrl}/api/operation`, {
    method: "POST",
    headers: { "content-type": "application/json" },
    body: JSON.stringify({ projetId, operation }),
  })
  const body = (await response.json().catch(() => null)) as {
    operation?: Pick<Operation, "id">
    error?: string
  } | null
  if (!response.ok) throw new Error(body?.error || "Le service a rencontré une erreur. Réessayez.")
  return body?.operation?.id
}
