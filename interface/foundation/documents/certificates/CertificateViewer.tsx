/*
 * Shows the payment certificate of one statement in a `PdfViewer`. The title is built from the
 * statement and its lot, while the document comes from a loader that fetches the PDF and adds a
 * sentence on what it holds. `describeCertificate` writes that sentence from the certificate's
 * fields alone, so it can be called without drawing anything.
 */
import { monthPhrase } from "#common/calendar/months.ts"
import { MISSING } from "#common/texts/missing.ts"
import { counted } from "#common/texts/plurals.ts"
import type { NamedLot } from "../../kit/lots.tsx"
import { PdfViewer } from "../viewer/PdfViewer.tsx"
import type { NoticeTarget } from "../viewer/savePdf.ts"
import { fetchCertificatePdf, type CertificatePdf } from "./fetchCertificatePdf.ts"

interface CertificateViewerProps {
  c: NoticeTarget & { d: { lots: NamedLot[] } }
  s: { id: string; lotId: string; numero: number; mois: string }
  fermer: () => void
}

export function CertificateViewer({ c, s: situation, fermer }: CertificateViewerProps) {
  // A lot that is not in the list leaves this undefined, and the title then shows `MISSING` for
  // its number.
  const lot = c.d.lots.find(({ id }) => id === situation.lotId)
  const num = lot?.num ?? MISSING
  // `||` and not `??`: an empty company name must also give way to « Lot 3 ».
  const titre = `${lot?.entreprise || `Lot ${num}`} · lot ${num} · situation n°${situation.numero} ${monthPhrase(situation.mois)}`
  const charger = async () => {
    const certificate = await fetchCertificatePdf(situation.id)
    return { ...certificate, contenu: describeCertificate(certificate) }
  }
  return <PdfViewer titre={titre} charger={charger} fermer={fermer} c={c} />
}

export function describeCertificate({ pages, piece, signee }: Omit<CertificatePdf, "blob" | "nom">): string {
  // « absente » and « illisible » read the same here: either way the PDF holds the certificate
  // alone.
  const statement =
    piece === "jointe"
      ? "puis situation de l’entreprise"
      : "seul — la situation de l’entreprise n’a pas pu être jointe"
  return `${counted(pages, "page")} · certificat de paiement ${statement}${signee ? " · signé" : ""}`
}
