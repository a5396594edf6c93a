import type { LinkType } from "../planning.ts"

/** A row number of the text that was sent, or the `cle` that an earlier gesture gave to the row it made. */
export type RowReference = number | string

interface RowFields {
  duree?: number
  lot?: string
  couleur?: string
  /** An imposed start. */
  commenceLe?: string
  /** The earliest start. */
  debutLe?: string
}

export type AssistantGesture =
  | ({ op: "inserer"; nom: string; sous?: RowReference; apres?: RowReference; cle?: string } & RowFields)
  | {
      op: "lier"
      de: RowReference
      vers: RowReference
      type?: LinkType
      decalage?: number
      decalagePct?: number | null
    }
  | { op: "delier"; de: RowReference; vers: RowReference }
  | ({ op: "modifier"; tache: RowReference; nom?: string; avancement?: number } & RowFields)
  | { op: "supprimer"; tache: RowReference }
  | { op: "dupliquer"; tache: RowReference; nom: string; decalage?: number; cle?: string }
  | { op: "repeter"; source: RowReference; vers: RowReference[]; decalage?: number }

export interface AssistantAnswer {
  operations: AssistantGesture[]
  /** Asked back to the user. */
  question?: string
  compris?: string
  /** How many gestures the assistant set aside. */
  ecartees?: number
}
