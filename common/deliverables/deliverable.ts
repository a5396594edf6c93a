/** A document that the agent produced for a project. */

export const TEXT_TYPES = ["NC", "VISA", "CR", "OS", "COURRIER", "NOTE", "CHECKLIST"] as const
export const FILE_TYPES = ["DOCX", "XLSX", "PDF", "PPTX"] as const
export type DeliverableType = (typeof TEXT_TYPES)[number] | (typeof FILE_TYPES)[number]

/** `review` is shown as validated. */
export const DELIVERABLE_STATUSES = ["draft", "review", "final"] as const
export type DeliverableStatus = (typeof DELIVERABLE_STATUSES)[number]

/** As `/api/moex/deliverables` lists it. */
export interface Deliverable {
  id: string
  title: string
  type: DeliverableType
  status: DeliverableStatus
  /** The text that the user may change; a stored file has none. */
  contentMarkdown?: string
  conversationId: string | null
  /** SHA-256 of the file, in lower-case hexadecimal. */
  contentHash: string
  sizeBytes: number
  metaJson: {
    /** Set for a stored file only: they tell it from a text. */
    fileName?: string
    format?: string
    /** Whether it may be written into a folder of the project. */
    publishable: boolean
    run_id: string | null
    contentHash: string
    sizeBytes: number
    livraisonLocale?: LocalDelivery
  }
  createdAt: string
  updatedAt: string
}

/** Where the document was last written on the user's computer, and exactly what. */
export interface LocalDelivery {
  chemin: string
  sha256: string
  octets: number
}

/** What the desktop process reads before it writes a document into the user's folder. */
export interface DeliveryManifest {
  /** Only `publishable` is written. */
  etat: "publishable" | DeliverableStatus
  nom: string
  octets: number
  sha256: string
}
