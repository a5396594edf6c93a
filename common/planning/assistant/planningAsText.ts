/*
 * Writes each row of the planning as one line of text for the assistant. Links are first grouped
 * by successor, so a row finds its predecessors without a search through all links. Predecessors
 * appear by row number, not by id.
 */
import type { PlanningLot, PlanningTask, TaskLink } from "../planning.ts"

export interface NumberedRow {
  t: PlanningTask
  numero: number
  niveau: number
  debut: string
  fin: string
  recapitulative: boolean
}

/** The planning as the assistant reads it: "12 | ····Cloisons | 15 j | 03/03→21/03 | préd 11FD;9DD+2 | lot 5" */
export function planningAsText(
  rows: readonly NumberedRow[],
  liens: readonly TaskLink[],
  numberOf: (id: string) => number | undefined,
  lots: readonly PlanningLot[],
): string {
  const entering = Map.groupBy(liens, (lien) => lien.successeurId)
  return rows
    .map(({ t, numero, niveau, debut, fin, recapitulative }) => {
      const predecessors = (entering.get(t.id) ?? []).map(
        (lien) => `${numberOf(lien.predecesseurId) ?? "?"}${lien.type}${lagText(lien)}`,
      )
      const lot = lots.find(({ id }) => id === t.lotId)
      const fields = [
        `${numero}`,
        `${"··".repeat(niveau)}${recapitulative ? "▸" : ""}${t.nom}`,
        `${t.duree} j`,
        `${dayAndMonth(debut)}→${dayAndMonth(fin)}`,
        predecessors.length > 0 ? `préd ${predecessors.join(";")}` : "",
        lot ? `lot ${lot.num}` : "",
      ]
      // Drops the empty fields, so a row without predecessors or lot has no blank columns.
      return fields.filter(Boolean).join(" | ")
    })
    .join("\n")
}

/**
 * A percentage that is null or 0 gives way to the days. 40 percent gives "+40%"; -30 brings its
 * own sign.
 */
function lagText({ decalage, decalagePct }: TaskLink): string {
  const lag = decalagePct || decalage
  if (lag === 0) return ""
  return `${lag > 0 ? "+" : ""}${lag}${decalagePct ? "%" : ""}`
}

function dayAndMonth(date: string): string {
  return `${date.slice(8, 10)}/${date.slice(5, 7)}`
}
