/** What the projects show together: the companies at work on them, and what the user has to do there. */

export interface CompanySummary {
  nom: string
  healthScore: string
  operationsCount: number
  /** Actions asked of the company in the reports, by state. */
  ouvertes: number
  retard: number
  urgent: number
  clos: number
}

export interface ChargeAction {
  id: string
  designation: string
  statut: string
  operationId: string | null
  operationNom: string
  crId: string | null
  crNumero: number | null
  echeance: string | null
}

export interface MyChargeSummary {
  total: number
  enRetard: number
  urgentes: number
  operationCount: number
  actions: ChargeAction[]
}
