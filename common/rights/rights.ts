/** Who may do what on a project: the words that the pages' guard and the backend's refusal share. */

export const MODULE_KEYS = [
  "journal",
  "reunions",
  "reserves",
  "financier",
  "planning",
  "offres",
  "annuaire",
  "point360",
  "documents",
] as const
export type ModuleKey = (typeof MODULE_KEYS)[number]

export const ACCESS_LEVELS = ["aucun", "lecture", "edition"] as const
export type AccessLevel = (typeof ACCESS_LEVELS)[number]

export const PERMISSIONS = [
  "GERER_ACCES",
  "SUPPRIMER_CHANTIER",
  "VALIDER_FINANCIER",
  "LANCER_SIGNATURE",
  "DIFFUSER",
  "CHAT",
  "MESSAGERIE",
] as const
export type Permission = (typeof PERMISSIONS)[number]

/** The signed-in user's rights on one project, as `GET /api/operation/<id>` gives them. */
export interface MesDroits {
  modules: Partial<Record<ModuleKey, AccessLevel>>
  permissions: Permission[]
  /** Member of the firm. */
  interne: boolean
  archive: boolean
}

export const READ_ONLY_CODE = "LECTURE_SEULE"
export const READ_ONLY_REFUSAL =
  "Ce module est en lecture seule pour vous sur ce projet : rien n’a été modifié."

/** An archived project is read, never changed; elsewhere only the level `edition` writes. */
export function isReadOnly(rights: MesDroits, module: ModuleKey): boolean {
  return rights.archive || rights.modules[module] !== "edition"
}
