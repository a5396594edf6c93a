import {
  type LinkType,
  newTask,
  type PlanningContent,
  type PlanningTask,
  type TaskLink,
} from "../planning.ts"

/** Tests name a task by its id, which is its name too: {A: 5, B: {parentId: "A"}}, in outline order. */
export function tasks(fields: Record<string, number | Partial<PlanningTask>>): PlanningTask[] {
  return Object.entries(fields).map(([id, given], rang) =>
    newTask({ id, nom: id, rang, ...(typeof given === "number" ? { duree: given } : given) }),
  )
}

/** "A>B", "A>B DD", "A>B FD+2", "A>B FF-30%" */
export function links(...texts: string[]): TaskLink[] {
  return texts.map((text) => {
    const [, predecesseurId, successeurId, type = "FD", lag = "0", percent] =
      /^(\w+)>(\w+)(?: ([A-Z]{2}))?([+-]\d+)?(%)?$/.exec(text)!
    return {
      predecesseurId: predecesseurId!,
      successeurId: successeurId!,
      type: type as LinkType,
      decalage: percent ? 0 : Number(lag),
      decalagePct: percent ? Number(lag) : null,
    }
  })
}

/** Links in the same notation. */
export function linkTexts({ liens }: PlanningContent): string[] {
  return liens.map(({ predecesseurId, successeurId, type, decalage, decalagePct }) => {
    const lag = decalagePct ?? decalage
    const text = lag === 0 ? "" : `${lag > 0 ? "+" : ""}${lag}${decalagePct == null ? "" : "%"}`
    return `${predecesseurId}>${successeurId} ${type}${text}`
  })
}

/** The outline as indented names, one per row. */
export function outlineTexts(rows: readonly { t: PlanningTask; niveau: number }[]): string[] {
  return rows.map(({ t, niveau }) => "  ".repeat(niveau) + t.nom)
}
