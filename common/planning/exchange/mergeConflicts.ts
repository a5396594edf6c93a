/*
 * Holds what a merge left aside and words it for the user. A conflict carries the name to show, a
 * `champ` that chooses the sentence, and the two values; describeMergeConflict turns these into
 * one French sentence. Its cases tell a missing value by `=== null`, so whoever builds a conflict
 * must give null and not undefined, as taskConflict and linkSummaryText do.
 */
import type { PlanningTask, TaskLink } from "../planning.ts"
import { quoted } from "../wording.ts"

/** One thing of this window that a merge leaves aside. */
export interface PlanningMergeConflict {
  /** The task concerned; for a link, its successor. */
  tacheId: string
  /**
   * For a link, the names of both tasks with an arrow between them.
   */
  nom: string
  /** A key of the task, or what else happened to it. */
  champ: string
  /**
   * For a link, its short text from linkSummaryText, not the link itself.
   */
  mien: unknown
  enregistre: unknown
}

export function taskConflict(
  { id, nom }: PlanningTask,
  champ: string,
  mien: unknown,
  enregistre: unknown,
): PlanningMergeConflict {
  return { tacheId: id, nom, champ, mien: mien ?? null, enregistre: enregistre ?? null }
}

const FIELD_LABELS: Readonly<Record<string, string>> = {
  avancement: "avancement",
  nom: "nom",
  duree: "durée",
  debutReelLe: "début réel",
  finReelleLe: "fin réelle",
  lotId: "lot",
  note: "note",
}

export function describeMergeConflict({ nom, champ, mien, enregistre }: PlanningMergeConflict): string {
  switch (champ) {
    case "suppression":
      return `${quoted(nom)} : retirée ici, modifiée ailleurs — elle reste.`
    case "supprimee-ailleurs":
      return `${quoted(nom)} : modifiée ici, supprimée ailleurs — elle n’est pas restaurée, vos modifications sont perdues.`
    case "parentId":
      // Two windows that moved the task give the ids of their summaries: nothing to show.
      return enregistre === null && mien !== null
        ? `${quoted(nom)} : sa récapitulative ${quoted(String(mien))} n’existe plus — elle remonte au premier niveau.`
        : movedSentence(nom)
    case "deplacement":
      return movedSentence(nom)
    case "ajout":
      return `${quoted(nom)} : ${quoted(String(mien))} ne peut plus la contenir — elle va au premier niveau.`
    case "lien":
      // A null `mien` means removed here, so it is tested before the null `enregistre` that means
      // gone elsewhere.
      if (mien === null) return `Lien ${nom} : retiré ici, modifié ailleurs (${enregistre}) — il reste.`
      return enregistre === null
        ? `Lien ${nom} (${mien}) : modifié ici, mais il ou l’une de ses tâches a été supprimé ailleurs — abandonné.`
        : `Lien ${nom} : le vôtre ${mien}, l’enregistré ${enregistre} (gardé).`
    case "lien-incompatible":
      return `Lien ${nom} (${mien}) : la version enregistrée ne le permet plus — abandonné.`
    case "planning":
      return "La version enregistrée ne se calcule pas : vos modifications ne peuvent pas y être reprises."
    default: {
      // `hasOwn` keeps inherited keys such as "toString" from passing for labels; a field without
      // a label shows its key.
      const label = Object.hasOwn(FIELD_LABELS, champ) ? FIELD_LABELS[champ] : champ
      const values = `le vôtre ${valueText(champ, mien)}, l’enregistré ${valueText(champ, enregistre)}`
      return `${quoted(nom)}, ${label} : ${values} (gardé).`
    }
  }
}

function movedSentence(nom: string): string {
  return `${quoted(nom)} : déplacée ici, mais elle garde la place enregistrée.`
}

function valueText(champ: string, value: unknown): string {
  // Zero isn't empty: a progress of 0 reads "0 %".
  if (value == null || value === "") return "vide"
  return champ === "avancement" ? `${value} %` : String(value)
}

/** "FD", "FD +2 j", "DD -30 %"; nothing without a link. */
export function linkSummaryText(lien: TaskLink | null | undefined): string | null {
  if (!lien) return null
  // A percentage wins over days even at zero: `decalagePct` 0 gives "FD +0 %", while null with a
  // lag of 0 gives just "FD". A negative lag brings its own sign.
  const lag = lien.decalagePct ?? lien.decalage
  if (lien.decalagePct == null && lag === 0) return lien.type
  return `${lien.type} ${lag < 0 ? "" : "+"}${lag} ${lien.decalagePct == null ? "j" : "%"}`
}
