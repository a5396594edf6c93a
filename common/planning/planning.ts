/**
 * The records of a planning, as they are stored and as they travel. Dates are YYYY-MM-DD texts; durations, lags and
 * floats are whole working days. A record may hold keys that this version doesn't know: copy it whole.
 *
 * The folder:
 * - here         records (planning), what is typed and shown (durations, dateTexts, predecessorNotation, lots,
 *                barPalette, wording), and the dates that a gesture asked for (requestedDates)
 * - schedule/    workingCalendar, outline, scheduler (`computeSchedule`) over linkNetwork and criticalPath,
 *                subPlannings (dates taken from other plannings), progressLine
 * - edits/       each gesture as a pure function from one content to the next; `checkEdit` accepts the outcome
 * - exchange/    pasted tables, the merge of what two windows did, project files of other tools
 * - assistant/   a dictated sentence: the planning as text, and the gestures that change it
 * - delays/      whose lot delays the planning, and what the weather excuses
 */

export interface NonWorkingPeriod {
  du: string
  /** Included. */
  au: string
  libelle?: string | null
}

export interface PlanningHeader {
  id: string
  nom: string
  nature: PlanningNature
  debutLe: string
  chomes: NonWorkingPeriod[]
  version: number
  /** Null means today. */
  dateEtat: string | null
  relanceEntreprises: boolean
}

/** What the working-day calendar reads of a header. */
export type CalendarFields = Pick<PlanningHeader, "debutLe" | "chomes">

export interface PlanningTask {
  id: string
  parentId: string | null
  /** Order among the tasks of one parent; gaps are allowed. */
  rang: number
  nom: string
  /** 0 makes a milestone; ignored for a summary task. */
  duree: number
  contrainte: ConstraintType
  contrainteLe: string | null
  lotId: string | null
  lieuId: string | null
  avancement: number
  debutReelLe: string | null
  finReelleLe: string | null
  contractuelLe: string | null
  echeanceLe: string | null
  sousPlanningId: string | null
  note: string | null
  couleur?: string | null
  jalonOperation?: string | null
}

export interface TaskLink {
  predecesseurId: string
  successeurId: string
  type: LinkType
  decalage: number
  /** Percent of the predecessor's duration; a number replaces `decalage`. */
  decalagePct?: number | null
}

/** A value: every edit makes a new one and leaves the former untouched. */
export interface PlanningContent {
  taches: PlanningTask[]
  liens: TaskLink[]
}

export type PlanningEditResult =
  { ok: true; contenu: PlanningContent; selection?: string[] } | { ok: false; erreur: string }

export interface PlanningBaseline {
  id: string
  numero: number
  nom: string
  prisLe: string
  dates: Record<string, { debut: string; fin: string; duree: number }>
}

export interface PlanningLot {
  id: string
  num: string
  designation: string
  entreprise?: string | null
}

export interface PlanningBuilding {
  id: string
  nom: string
}

export interface BadWeatherDay {
  jour: string
  motif?: string | null
}

export interface CompanyAnnouncement {
  id: string
  tacheId: string
  lotId: string
  entreprise: string
  /** COMMENCE for a start; any other value is a finish. */
  geste: string
  le: string
  note?: string | null
  creeLe: string
  accepteeLe?: string | null
}

/** First and last computed dates of a planning, absent when it has none. */
export interface PlanningSpan {
  debut?: string | null
  fin?: string | null
}

export interface PlanningPayload extends PlanningContent {
  planning: PlanningHeader
  references: PlanningBaseline[]
  plannings: ({ id: string; nom: string } & PlanningSpan)[]
  lots: PlanningLot[]
  lieux: PlanningBuilding[]
  niveaux?: { id: string; nom: string; batimentId: string }[]
  operation: { id: string; nom: string; jalons?: { code: string; label: string }[] }
  intemperies?: BadWeatherDay[]
  annonces?: CompanyAnnouncement[]
  acceptees?: CompanyAnnouncement[]
  indisponibles?: { module: string }[]
}

export type LinkType = "FD" | "DD" | "FF" | "DF"

/** In the order offered; `court` names the type in messages. */
export const LINK_TYPES: Readonly<Record<LinkType, { court: string; long: string }>> = {
  FD: { court: "Fin-Début", long: "Fin à début (FD)" },
  DD: { court: "Début-Début", long: "Début à début (DD)" },
  FF: { court: "Fin-Fin", long: "Fin à fin (FF)" },
  DF: { court: "Début-Fin", long: "Début à fin (DF)" },
}

export function isLinkType(value: unknown): value is LinkType {
  return typeof value === "string" && Object.hasOwn(LINK_TYPES, value)
}

export type ConstraintType =
  | "DPTOT"
  | "DEBUT_AU_PLUS_TOT_LE"
  | "FIN_AU_PLUS_TOT_LE"
  | "DEBUT_AU_PLUS_TARD_LE"
  | "FIN_AU_PLUS_TARD_LE"
  | "DOIT_COMMENCER_LE"
  | "DOIT_FINIR_LE"

export const CONSTRAINT_LABELS: Readonly<Record<ConstraintType, string>> = {
  DPTOT: "Dès que possible",
  DEBUT_AU_PLUS_TOT_LE: "Début au plus tôt le",
  FIN_AU_PLUS_TOT_LE: "Fin au plus tôt le",
  DEBUT_AU_PLUS_TARD_LE: "Début au plus tard le",
  FIN_AU_PLUS_TARD_LE: "Fin au plus tard le",
  DOIT_COMMENCER_LE: "Doit commencer le",
  DOIT_FINIR_LE: "Doit finir le",
}

export type PlanningNature = "ENVELOPPE" | "GENERAL" | "ETUDES" | "EXECUTION" | "AUTRE"

export const PLANNING_NATURES: Readonly<Record<PlanningNature, { label: string; description: string }>> = {
  ENVELOPPE: { label: "Enveloppe", description: "Tout le projet, assurances comprises" },
  GENERAL: { label: "Général", description: "Les travaux tous corps d’état, non détaillés" },
  ETUDES: { label: "Études", description: "De l’entrée du MOE (APS ou APD) au démarrage des travaux" },
  EXECUTION: {
    label: "Exécution",
    description: "Les travaux en détail, jusqu’à la levée des réserves de livraison",
  },
  AUTRE: { label: "Planning", description: "Préparation, phasage, planning d’une entreprise…" },
}

export const LONGEST_NAME = 250

export function newTaskId(): string {
  return `t${crypto.randomUUID().replaceAll("-", "").slice(0, 21)}`
}

export function newTask(fields: Partial<PlanningTask> = {}): PlanningTask {
  return {
    id: newTaskId(),
    parentId: null,
    rang: 0,
    nom: "Nouvelle tâche",
    duree: 5,
    contrainte: "DPTOT",
    contrainteLe: null,
    lotId: null,
    lieuId: null,
    avancement: 0,
    debutReelLe: null,
    finReelleLe: null,
    contractuelLe: null,
    echeanceLe: null,
    sousPlanningId: null,
    note: null,
    ...fields,
  }
}
