/** What became of an attempt. `INTROUVABLE`: the mailbox shows neither a draft nor a sent mail. */
export type SendCheckState = "ENVOYE" | "BROUILLON" | "INTROUVABLE"

export type SendCheckResult =
  | {
      readonly etat: "ENVOYE"
      readonly messageId: string
      readonly filExterne?: string
      readonly internetId?: string
    }
  | { readonly etat: Exclude<SendCheckState, "ENVOYE"> }

export interface CourrierDraft {
  readonly brouillon: string
  readonly filExterne?: string
  /** Opens it in the provider's web interface. */
  readonly lien?: string
}
