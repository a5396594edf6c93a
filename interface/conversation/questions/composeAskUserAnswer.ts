/*
 * Joins questions and answers into one text, a blank line between the pairs, and throws at the
 * first empty answer.
 */
import type { AskUserQuestion } from "#common/conversation/runEvents.ts"

/** The message that answers the agent's questions, each below its question. */
export function composeAskUserAnswer(
  questions: readonly AskUserQuestion[],
  answers: readonly (string | undefined)[],
): string {
  return questions
    .map(({ text, options }, index) => {
      const answer = answers[index]?.trim()
      if (!answer) throw new Error("Réponds à chaque question avant de continuer.")
      // "Toiture" with the value 03 gives "Toiture (03)"; free text that matches no label stands
      // alone.
      const value = options.find(({ label }) => label === answer)?.value ?? answer
      return `${text}\n${answer}${value === answer ? "" : ` (${value})`}`
    })
    .join("\n\n")
}
