/** One construction project is told in two records under one id: what the assistant works on, and its site sheet. */

export const POSTURES = ["MOE", "BET", "AMO", "PROMOTEUR"] as const
export type Posture = (typeof POSTURES)[number]

export const TYPOLOGIES = [
  "LOGEMENT_COLLECTIF",
  "TERTIAIRE",
  "RENOVATION_LOURDE",
  "EQUIPEMENT_PUBLIC",
  "MAISON_INDIVIDUELLE",
  "INDUSTRIEL",
  "AUTRE",
] as const
export type Typologie = (typeof TYPOLOGIES)[number]

export const MAX_WORKING_FOLDERS = 10

/** As `/api/moex/projects` gives it. Times are ISO 8601 UTC with milliseconds. */
export interface MoexProject {
  id: string
  name: string
  address: string | null
  phase: string | null
  posture: Posture | null
  /** Folders of the user's computer, absolute, exactly as they were given. */
  workingFolders: string[]
  archived: boolean
  createdAt: string
  updatedAt: string
}

/** As `/api/operation` lists it. */
export interface Operation {
  id: string
  nom: string
  localisation: string
  typologie: Typologie
  archived: boolean
  /** `YYYY-MM-DD`. */
  dateDemarrage: string | null
  createdAt: string
  updatedAt: string
  /** A missing count is 0. */
  _count: { lots: number; crs?: number }
}

/** A work package of the site. */
export interface Lot {
  id: string
  num: string
  designation: string
  entrepriseNom: string | null
}
