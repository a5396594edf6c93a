import { authFetch } from "../../access/authFetch.ts"
import { backendBaseUrl } from "../../access/backendBaseUrl.ts"
import { savePdf, type NoticeTarget, type ViewerDocument } from "../viewer/savePdf.ts"

/** The payment certificate of a statement, and what its PDF holds. */
export interface CertificatePdf {
  blob: Blob
  nom: string
  pages: number
  /** The company's own statement after the certificate; « illisible » is a protected or damaged one. */
  piece: "jointe" | "absente" | "illisible"
  /** Not validated yet: marked PROJET, and without signature. */
  projet: boolean
  /** Carries the signature that the user keeps for validated certificates. */
  signee: boolean
}

/** Rejects with the status of a refusal. */
export async function fetchCertificatePdf(situationId: string): Promise<CertificatePdf> {
  const response = await authFetch(
    `${backendBaseUrl}/api/situations/${encodeURIComponent(situationId)}/export`,
  )
  if (!response.ok) throw new Error(String(response.status))
  const said = (name: string) => response.headers.get(`x-orvel-${name}`) ?? ""
  return {
    blob: await response.blob(),
    nom: decodeURIComponent(said("fichier")) || "certificat.pdf",
    pages: Number(said("pages")) || 1,
    piece: (said("piece") || "absente") as CertificatePdf["piece"],
    projet: said("projet") === "1",
    signee: said("signee") === "1",
  }
}

export function saveCertificatePdf(c: NoticeTarget, document: ViewerDocument): Promise<void> {
  return savePdf(c, document, "Enregistrer le certificat de paiement")
}

const VALIDATED_STATUSES = ["CERTIFIEE", "TRANSMISE_MOA", "PAYEE"]

/** Whether the statement is its lot's current one, with a validated certificate. */
export function isValidatedCurrent({ actuelle, statut }: { actuelle: boolean; statut: string }): boolean {
  return actuelle && VALIDATED_STATUSES.includes(statut)
}
