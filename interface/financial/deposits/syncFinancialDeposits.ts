import { encodeBytesBase64 } from "#common/bytes/base64.ts"
import { authFetch } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"
import { uploadFinancialPiece, type PieceReceipt } from "./uploadFinancialPiece.ts"

/** A file that a company left through its deposit link, and that waits for its project. */
interface Deposit {
  id: string
  operationId: string
  nature: string
  nom: string
  lienId: string
  entreprise: string
  lotIds: string[]
  mois: string | null
  deposeeLe: string
}

let isRunning = false

/** Hands the waiting deposits to their projects; answers how many. One run at a time in a window. */
export async function syncFinancialDeposits(): Promise<number> {
  if (isRunning) return 0
  isRunning = true
  let handedOver = 0
  try {
    const response = await authFetch(`${backendBaseUrl}/api/financier/depots`)
    if (!response.ok) return 0
    const { depots } = (await response.json()) as { depots: Deposit[] }
    for (const deposit of depots) {
      const address = `${backendBaseUrl}/api/financier/depots/${encodeURIComponent(deposit.id)}`
      const file = await authFetch(address)
      if (!file.ok || !(await handOver(deposit, await file.blob()))) continue
      await authFetch(address, { method: "DELETE" })
      handedOver++
    }
  } catch {
    // What was not handed over is still there at the next run.
  } finally {
    isRunning = false
  }
  return handedOver
}

/** A refused piece stays in the list: it is the company's only copy. */
function isReceived({ etat }: Pick<PieceReceipt, "etat">): boolean {
  return etat === "recue" || etat === "deja"
}

async function handOver(deposit: Deposit, file: Blob): Promise<boolean> {
  const { operationId, nature, nom, lienId, lotIds, entreprise, mois, deposeeLe } = deposit
  const post = async (collection: string, body: object) =>
    authFetch(`${backendBaseUrl}/api/operation/${encodeURIComponent(operationId)}/financier/${collection}`, {
      method: "POST",
      headers: { "content-type": "application/json" },
      body: JSON.stringify(body),
    })
  const asText = async () => ({
    nom,
    pdfBase64: encodeBytesBase64(new Uint8Array(await file.arrayBuffer())),
  })

  switch (nature) {
    case "CAUTION":
    case "DGD": {
      const collection = nature === "CAUTION" ? "cautions-recues" : "dgd-recues"
      return (await post(collection, { fichier: await asText(), depot: { lienId, lotIds, deposeeLe } })).ok
    }
    case "PRORATA": {
      const depot = { lienId, entreprise, lotIds, mois, deposeeLe }
      const response = await post("pieces-prorata", { fichiers: [await asText()], depot })
      if (!response.ok) return false
      const { recues } = (await response.json()) as { recues?: Pick<PieceReceipt, "etat">[] }
      return recues?.some(isReceived) ?? false
    }
    default:
      return isReceived(await uploadFinancialPiece(operationId, file, nom, deposit))
  }
}
