/** The line above the send box that says what the agent is doing. */
export interface StatusLine {
  subject: string
  description: string
}

export const analysisInProgressLabel = "Analyse en cours"

const PARALLEL_AGENTS = "Analyses parallèles"

const STEP_LABELS: Record<string, string> = {
  context: "Lecture du dossier",
  skill: "Méthode retenue",
  model: "Préparation de l'analyse",
  "parallel-agents": PARALLEL_AGENTS,
  "skill-pipeline": "Enchaînement des étapes",
}

export function toolStepLabel(step: string): string | undefined {
  if (step.startsWith("sub-agent:")) return PARALLEL_AGENTS
  return Object.hasOwn(STEP_LABELS, step) ? STEP_LABELS[step] : undefined
}

export function parallelAgentsLabel(started: number, finished: number): string {
  if (started <= 0) return PARALLEL_AGENTS
  const ended = (count: number) => `${count} terminée${count > 1 ? "s" : ""}`
  if (finished >= started) return `${PARALLEL_AGENTS} — ${ended(started)}`
  if (finished <= 0) return `${PARALLEL_AGENTS} — ${started} en cours`
  return `${PARALLEL_AGENTS} — ${finished} sur ${started} terminée${finished > 1 ? "s" : ""}`
}

/** What matters most first: a question to the user, then the tool at work, then what the agent says of itself. */
export function runStatusLine(state: {
  confirmation?: string
  outilActif?: string
  fluxEnCours: boolean
  narration?: string
}): StatusLine | undefined {
  if (state.confirmation) return { subject: "En attente de confirmation", description: state.confirmation }
  if (state.outilActif) return { subject: "Travail en cours", description: state.outilActif }
  if (state.fluxEnCours) return { subject: analysisInProgressLabel, description: state.narration ?? "" }
  return undefined
}
