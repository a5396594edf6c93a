export type StepStatus = "success" | "error" | "default" | "processing"

/** One operation of the agent, as the work card lists it. */
export interface ToolStep {
  key: string
  name: string
  /** What it was about: a document, a search. */
  desc: string
  status: StepStatus
  input?: string
  output?: string
  detailTechnique?: string
  /** How many times in a row the agent did the same. */
  repetitions: number
}

const SHOWN_STEPS = 8

/** The same operation on the same subject, several times in a row, is one line. */
export function collapseRepeatedSteps(steps: readonly ToolStep[]): ToolStep[] {
  const kept: ToolStep[] = []
  for (const step of steps) {
    const last = kept.at(-1)
    if (last?.name !== step.name || last.desc !== step.desc) {
      kept.push({ ...step, repetitions: 1 })
      continue
    }
    const isWorking = last.status === "processing" || step.status === "processing"
    kept[kept.length - 1] = {
      ...step,
      key: last.key,
      repetitions: last.repetitions + 1,
      status: isWorking ? "processing" : step.status,
    }
  }
  return kept
}

/** The last steps, and how many stand before them. */
export function visibleSteps(
  steps: readonly ToolStep[],
  showsAll: boolean,
): { visibles: readonly ToolStep[]; masquees: number } {
  const masquees = showsAll ? 0 : Math.max(0, steps.length - SHOWN_STEPS)
  return { visibles: steps.slice(masquees), masquees }
}
