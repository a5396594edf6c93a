/*
 * Turns the receipts of an upload, and the files set aside before it, into one French paragraph.
 * Receipts are grouped by `etat`, with "refusee" and "echec" told together as not received. Each
 * group that is not empty adds its sentence in a fixed order, so with no receipts and nothing set
 * aside the text is empty.
 */
import type { PieceReceipt } from "./uploadFinancialPiece.ts"

const MEGABYTES = new Intl.NumberFormat("fr-FR", { maximumFractionDigits: 1 })

export function formatMegabytes(bytes: number): string {
  // Binary megabytes with a French decimal comma: 1,572,864 bytes give "1,5 Mo".
  return `${MEGABYTES.format(bytes / 1024 / 1024)} Mo`
}

const s = (count: number) => (count > 1 ? "s" : "")

/** What the backend took of the files dropped, in one paragraph. */
export function receiptSummaryText(
  receipts: readonly PieceReceipt[],
  leftAside: readonly { name: string; size: number }[],
): string {
  const received = receipts.filter(({ etat }) => etat === "recue").length
  const known = receipts.filter(({ etat }) => etat === "deja").length
  const refused = receipts.filter(({ etat }) => etat === "refusee" || etat === "echec")
  const parts: string[] = []

  // "Aucun PDF reçu." needs a refusal: when all the files were already known, only the next
  // sentence appears.
  if (received > 0)
    parts.push(
      `${received} PDF reçu${s(received)} : Orvel ${received > 1 ? "les reconnaît et les" : "le reconnaît et le"} lit.`,
    )
  else if (refused.length > 0) parts.push("Aucun PDF reçu.")
  if (known > 0) parts.push(`${known} déjà reçu${s(known)} : pas reçu${s(known)} deux fois.`)
  if (refused.length > 0) {
    const items = refused.map(({ nom, message }) => `« ${nom} » (${message || "refusé"})`).join(", ")
    const again = refused.length > 1 ? "les" : "le"
    parts.push(
      `Non reçu${s(refused.length)} : ${items}. Redéposez-${again} : ce qui est déjà reçu ne le sera pas deux fois.`,
    )
  }
  if (leftAside.length > 0) {
    const items = leftAside.map(({ name, size }) => `« ${name} » (${formatMegabytes(size)})`).join(", ")
    parts.push(`Laissé${s(leftAside.length)} de côté, plus de 15 Mo : ${items}.`)
  }
  return parts.join(" ")
}
