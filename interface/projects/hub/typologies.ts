/*
 * Gives each `Typologie` its French label; the `Record` type turns a forgotten key into a type
 * error.
 */
import type { Typologie } from "#common/projects/project.ts"

export const TYPOLOGIE_LABELS: Readonly<Record<Typologie, string>> = {
  LOGEMENT_COLLECTIF: "Logement collectif",
  TERTIAIRE: "Tertiaire",
  RENOVATION_LOURDE: "Rénovation lourde",
  EQUIPEMENT_PUBLIC: "Équipement public",
  MAISON_INDIVIDUELLE: "Maison individuelle",
  INDUSTRIEL: "Industriel",
  AUTRE: "Autre",
}
