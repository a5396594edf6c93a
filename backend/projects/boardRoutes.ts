import type { CompanySummary, MyChargeSummary } from "#common/projects/board.ts"
import { get, type Route } from "#backend/http/route.ts"
import type { Records } from "#backend/storage/records.ts"
import { lots, projects } from "./projectTable.ts"

/** Actions are asked in the reports of a site; none is kept yet, so that nobody is late. */
export const boardRoutes: Route[] = [
  get("/api/board/entreprises", {
    answer: ({ records }): { items: CompanySummary[] } => ({
      items: [...projectsByCompany(records)].map(([nom, sites]) => ({
        nom,
        healthScore: "GREEN",
        operationsCount: sites.size,
        ouvertes: 0,
        retard: 0,
        urgent: 0,
        clos: 0,
      })),
    }),
  }),

  get("/api/board/my-charge", {
    answer: (): MyChargeSummary => ({ total: 0, enRetard: 0, urgentes: 0, operationCount: 0, actions: [] }),
  }),
]

/** The companies that hold a lot, in the order of the alphabet, each with its projects at work. */
function projectsByCompany(records: Records): Map<string, Set<string>> {
  const atWork = new Set(records.list(projects, { where: { archived: false } }).map(({ id }) => id))
  const companies = new Map<string, Set<string>>()
  for (const { entrepriseNom, projectId } of records.list(lots)) {
    if (!entrepriseNom || !projectId || !atWork.has(projectId)) continue
    companies.set(entrepriseNom, (companies.get(entrepriseNom) ?? new Set()).add(projectId))
  }
  return new Map([...companies].toSorted(([one], [other]) => one.localeCompare(other, "fr")))
}
