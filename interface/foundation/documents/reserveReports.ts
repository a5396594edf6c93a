import { authFetch } from "../access/authFetch.ts"
import { backendBaseUrl } from "../access/backendBaseUrl.ts"
import { saveBlobAsFile } from "../files/saveBlobAsFile.ts"

/** The reserves that still wait for something; the others are lifted. */
export const OPEN_RESERVE_STATUSES: readonly string[] = ["OUVERTE", "ANNONCEE_LEVEE", "CONTESTEE"]

/** A reserve report as it was frozen when it was issued. */
export interface ReserveReport {
  id: string
  /** Name of the file. */
  nom: string
  mime: string
}

/** Lets the user choose where the report goes, as `saveBlobAsFile`; rejects with the status of a refusal. */
export async function downloadReserveReport({ id, nom, mime }: ReserveReport): Promise<string | null> {
  const response = await authFetch(`${backendBaseUrl}/api/reserves/rapports/${encodeURIComponent(id)}`)
  if (!response.ok) throw new Error(String(response.status))
  return saveBlobAsFile(await response.blob(), nom, mime)
}
