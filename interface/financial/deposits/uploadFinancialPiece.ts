import { authFetch } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"

/** The largest file that the drop zones send; their screens set larger ones aside. */
export const MAX_UPLOAD_BYTES = 15 * 1024 * 1024

/** What became of one piece handed to the financial module. */
export interface PieceReceipt {
  nom: string
  etat: "recue" | "deja" | "refusee" | "echec"
  message?: string
}

const EXPIRED = "votre session a expiré"

/** Never rejects: a failure is a receipt too. `depot` tells through which link a company left the piece. */
export async function uploadFinancialPiece(
  operationId: string,
  file: Blob,
  nom: string,
  depot?: object,
): Promise<PieceReceipt> {
  const failed = (message: string): PieceReceipt => ({ nom, etat: "echec", message })
  const form = new FormData()
  form.append("fichier", file, nom)
  if (depot) form.append("depot", JSON.stringify(depot))
  try {
    const response = await authFetch(
      `${backendBaseUrl}/api/operation/${encodeURIComponent(operationId)}/financier/pieces`,
      { method: "POST", body: form },
    )
    const body = (await response.json().catch(() => null)) as {
      error?: string
      recues?: Omit<PieceReceipt, "nom">[]
    } | null
    if (response.status === 401) return failed(EXPIRED)
    if (!response.ok) return failed(body?.error || `le serveur a répondu ${response.status}`)
    const [first] = body?.recues ?? []
    return first ? { nom, etat: first.etat, message: first.message } : failed("réponse illisible du serveur")
  } catch {
    return failed("envoi interrompu (réseau)")
  }
}

/** One after the other. Nothing more is sent once the session has expired. */
export async function uploadFinancialPieces(
  operationId: string,
  files: readonly File[],
  onProgress?: (done: number, total: number) => void,
): Promise<PieceReceipt[]> {
  const receipts: PieceReceipt[] = []
  for (const file of files) {
    const receipt = await uploadFinancialPiece(operationId, file, file.name)
    receipts.push(receipt)
    onProgress?.(receipts.length, files.length)
    if (receipt.message !== EXPIRED) continue
    const unsent = files.slice(receipts.length)
    return [...receipts, ...unsent.map(({ name }) => ({ ...receipt, nom: name }))]
  }
  return receipts
}
