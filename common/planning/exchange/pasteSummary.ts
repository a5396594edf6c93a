/*
 * Turns the tally of a paste into French sentences joined by spaces. The count of rows is always
 * told; each other sentence appears only when its count or list has something to tell, and the
 * caller's extra sentences close the text.
 */
import { counted, plural, quoted, someQuoted } from "../wording.ts"
import type { PasteTally } from "./pastedTable.ts"

const NAMES_SHOWN = 5

/** What a paste did and what it left aside, in sentences. */
export function pasteSummary(rows: number, bilan: PasteTally, extra: readonly string[] = []): string {
  const sentences = [`${counted(rows, "ligne")} ${plural(rows, "collée")} depuis le presse-papiers.`]
  // Dates that were read but not applied still bring this sentence, so the gap between both counts
  // shows.
  if (bilan.debutsLus > 0 || bilan.finsLues > 0) {
    const read = `${counted(bilan.debutsLus, "début")}, ${counted(bilan.finsLues, "fin")}`
    const applied = `${counted(bilan.debutsAppliques, "début")}, ${counted(bilan.finsAppliquees, "fin")}`
    sentences.push(`Dates lues : ${read} ; appliquées : ${applied}.`)
  }
  if (bilan.incoherences.length > 0) {
    const names = someQuoted(bilan.incoherences, NAMES_SHOWN)
    sentences.push(
      `Début, durée et fin se contredisent pour ${names} : début et durée appliqués, fin non appliquée — corrigez la ligne si la fin fait foi.`,
    )
  }
  // A name already given as contradictory isn't repeated here. Rows are compared by name, so
  // namesakes count as one.
  const unapplied = bilan.finsNonAppliquees.filter((nom) => !bilan.incoherences.includes(nom))
  if (unapplied.length > 0) {
    const names = unapplied.slice(0, NAMES_SHOWN).map(quoted).join(", ")
    sentences.push(`Fin non appliquée (antérieure au début ou non comparable) pour ${names}.`)
  }
  const unread = bilan.datesIllisibles
  if (unread > 0) {
    const words = ["date", "illisible", "ignorée"].map((word) => plural(unread, word)).join(" ")
    sentences.push(`${unread} ${words} (jj/mm/aaaa ou aaaa-mm-jj attendu).`)
  }
  return [...sentences, ...extra].join(" ")
}
