/*
 * Asks the backend for the deliverables of one conversation, at most 100, and throws when the
 * answer is an error or holds no list.
 */
import type { Deliverable } from "#common/deliverables/deliverable.ts"
import { authFetch } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"

export async function loadDeliverables(projectId: string, conversationId: string): Promise<Deliverable[]> {
  const query = new URLSearchParams({ projectId, conversationId, limit: "100" })
  const response = await authFetch(`${backendBaseUrl}/api/moex/deliverables?${query}`)
  // Callers keep this message as the reason of the failure, so it is worded in French for the
  // user.
  if (!response.ok) throw new Error(`chargement des livrables : HTTP ${response.status}`)
  const { data } = (await response.json()) as { data?: unknown }
  if (!Array.isArray(data)) throw new Error("chargement des livrables : réponse illisible")
  return data as Deliverable[]
}
