const INTERRUPTED_ANSWER_NOTICE =
  "**Réponse interrompue.** Une limite technique a interrompu cette demande. Ce qui précède a été conservé, mais l'analyse est incomplète : la suite n'a pas été produite."

const PASS_CONTINUATION = /^Pass\s+\d+\s+complétée\s*\([^)]*\)\.\s*Continuation de l'analyse\.\.\.$/

const STEP_TIMER_NOTES =
  /\s*(?:\u{23F1}\u{FE0F}[ \t]*\*(?:Temps de l'étape écoulé|Je continue l'analyse)[^*\n]*\*\s*)+/gu
const COST_LIMIT = /(?:^|\n\s*)[ \t]*\[COST_LIMIT\][^\n]*/g

/** The line by which the service fills the time between two passes; it tells the user nothing. */
export function isPassContinuationText(value: unknown): boolean {
  return typeof value === "string" && PASS_CONTINUATION.test(value.trim())
}

export function hasStepTimerNotes(text: string): boolean {
  return text.search(STEP_TIMER_NOTES) >= 0 || text.search(COST_LIMIT) >= 0
}

/** An answer without the service's notes on time, and with a sentence where a limit cut it. */
export function cleanStepTimerNotes(text: string): string {
  return text.replace(STEP_TIMER_NOTES, "\n\n").replace(COST_LIMIT, `\n\n${INTERRUPTED_ANSWER_NOTICE}`).trim()
}
