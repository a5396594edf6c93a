/*
 * Decides what the card of a turn says, as a pure function of the facts: the time is passed in, so
 * the same facts give the same state. The state of the run is settled first, and the other texts
 * follow from it. A live run gets a title from its current step, a chrono and its recent
 * operations; a finished one gets a fixed title, a summary and explanations. An empty plan is
 * treated throughout as no plan.
 */
import { counted } from "#common/texts/plurals.ts"
import type { RunDelivery } from "../delivery/useRunDelivery.ts"
import type { WorkItem } from "../stream/toolItems.ts"
import { formatChrono, formatRunDuration } from "./durations.ts"
import { collapseRepeatedSteps, type ToolStep } from "./toolStep.ts"

const NOT_DEPOSITED = "Le document n’a pas été déposé dans votre dossier."
const STOPPED_EARLY = "Le travail s’est arrêté avant la fin. Ce qui a déjà été produit est conservé."

const RECENT_STEPS = 3

export interface WorkCardFacts {
  operations: readonly ToolStep[]
  plan?: readonly WorkItem[]
  /** The agent works on this turn. */
  vivant: boolean
  livraison: RunDelivery
  /**
   * Start, end and present time are in milliseconds on the same clock, as they are subtracted from
   * one another.
   */
  debut?: number
  fin?: number
  maintenant: number
  narration?: string
  incident?: string
  /** The agent produced a document, and none is in the user's folder. */
  depotManque: boolean
}

export interface WorkCardState {
  etat: "en-cours" | "enregistrement" | "termine" | "interrompu"
  titre: string
  chrono?: string
  resume?: string
  progression?: { faites: number; total: number }
  /** The step of the plan at which the agent works. */
  indexCourant?: number
  narration?: string
  dernieresOperations: readonly ToolStep[]
  nombreOperations: number
  explications: readonly string[]
}

/** What the work card of a turn says. */
export function workCardState(facts: WorkCardFacts): WorkCardState {
  const { operations, vivant, debut, maintenant, narration } = facts
  const plan = facts.plan?.length ? facts.plan : undefined
  const etat = stateOf(facts, plan)
  // Counts the operations before repeated ones are merged, so the number can exceed the lines
  // shown.
  const shared = {
    etat,
    ...(plan && { progression: { faites: plan.filter(isDone).length, total: plan.length } }),
    nombreOperations: operations.length,
  }
  // The cast holds because stateOf returns "en-cours" exactly when vivant is true, and that is the
  // one state TITLES lacks.
  if (!vivant)
    return {
      ...shared,
      titre: TITLES[etat as keyof typeof TITLES],
      resume: summaryOf(facts, plan),
      dernieresOperations: [],
      explications: explanationsOf(facts, etat),
    }
  // Undefined without a plan, and also once its steps are finished. The title then comes from the
  // latest operation still processing, and failing that from the general sentence. An empty step
  // description falls through in the same way.
  const indexCourant = plan && currentIndexOf(plan)
  return {
    ...shared,
    indexCourant,
    titre:
      (indexCourant !== undefined && plan![indexCourant]!.description) ||
      operations.findLast(({ status }) => status === "processing")?.name ||
      "Orvel travaille",
    ...(debut !== undefined && { chrono: formatChrono(maintenant - debut) }),
    narration,
    dernieresOperations: collapseRepeatedSteps(operations).slice(-RECENT_STEPS),
    explications: [],
  }
}

const TITLES = {
  enregistrement: "Enregistrement du document…",
  termine: "Travail terminé",
  interrompu: "Travail interrompu",
}

const isDone = ({ status }: WorkItem) => status === "completed"
const isAbandoned = ({ status }: WorkItem) => status === "cancelled" || status === "failed"
const isFinished = (item: WorkItem) => isDone(item) || isAbandoned(item)

/** A delivery that failed is no longer waited for: the deliverables bar offers to try again. */
function stateOf(
  { vivant, livraison, incident }: WorkCardFacts,
  plan: readonly WorkItem[] | undefined,
): WorkCardState["etat"] {
  // The order is the rule: a live run hides everything else, and a save under way is announced
  // before an incident, which shows only once the save is over.
  if (vivant) return "en-cours"
  if (livraison === "en-cours") return "enregistrement"
  if (incident) return "interrompu"
  // A plan ends well only if its steps are all completed: one cancelled, failed or still open step
  // makes the turn interrupted. Without a plan, a turn with no incident is finished.
  return plan && (plan.some(isAbandoned) || !plan.every(isFinished)) ? "interrompu" : "termine"
}

function currentIndexOf(plan: readonly WorkItem[]): number | undefined {
  // A step marked in progress wins wherever it stands; otherwise the first unfinished one is
  // taken. For completed, completed, pending the index is 2.
  const inProgress = plan.findIndex(({ status }) => status === "in_progress")
  const current = inProgress >= 0 ? inProgress : plan.findIndex((item) => !isFinished(item))
  return current < 0 ? undefined : current
}

function summaryOf(
  { debut, fin, operations }: WorkCardFacts,
  plan: readonly WorkItem[] | undefined,
): string | undefined {
  // The duration is left out when a bound is missing or the end precedes the start. Parts that do
  // not apply become false or undefined and are filtered out, and with none left the summary is
  // undefined.
  const parts = [
    debut !== undefined && fin !== undefined && fin >= debut && `en ${formatRunDuration(fin - debut)}`,
    plan && counted(plan.length, "étape"),
    operations.length > 0 && counted(operations.length, "opération"),
  ]
  return parts.filter(Boolean).join(" · ") || undefined
}

function explanationsOf(
  { incident, depotManque, livraison }: WorkCardFacts,
  etat: WorkCardState["etat"],
): string[] {
  // A missing deposit is mentioned only once nothing more is expected, either because the turn was
  // interrupted or because the delivery failed. While saving, the card stays silent about it.
  const notDeposited = depotManque && (etat === "interrompu" || livraison === "echec") ? [NOT_DEPOSITED] : []
  // The reason for the stop comes first, and the message of the incident replaces the general
  // sentence.
  return etat === "interrompu" ? [incident || STOPPED_EARLY, ...notDeposited] : notDeposited
}
