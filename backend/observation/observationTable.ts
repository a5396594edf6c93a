import { recordTable } from "#backend/storage/recordTable.ts"

/** What a screen took or what broke: technical words, never a message, a file's path or any content. */
export type Observation =
  | { genre: "ecran"; nom: string; dureeMs: number }
  | { genre: "erreur_ecran"; nom: string; type: string; ou?: string }
  | { genre: "arret"; quoi: string; raison: string; code?: number; quand: string }

export const observations = recordTable<Observation>("observation")
