/*
 * Checks the functions that decide which words of a run reach the user: the error text, the
 * sentence kept for the status, the display of a tool's result and the removal of the service's
 * notes.
 */
import { expect, test } from "vitest"
import { cleanStepTimerNotes } from "./answerNotes.ts"
import { pickNarrationSentence } from "./pickNarrationSentence.ts"
import { streamErrorText } from "./streamErrorText.ts"
import { toolResultDisplay } from "./toolResultDisplay.ts"

// The first message also matches the time-out pattern through « expir », so it holds the session
// test in first place. The last shows that 404 alone, without `HTTP` or `status` before it, is
// ordinary text.
test.each([
  ["AUTH_ERROR: token expired", undefined, /^Votre session a expiré/],
  ["HTTP_ERROR 504: le modèle a mis plus de dix minutes : délai dépassé", undefined, /^le modèle a mis/],
  ["timed out", undefined, /^La réponse a mis trop de temps/],
  ["", "timeout", /^La réponse a mis trop de temps/],
  ["SSE HTTP 503", undefined, /momentanément indisponible/],
  ["", undefined, /momentanément indisponible/],
  ["Failed to fetch", undefined, /momentanément indisponible/],
  ["Le lot 4 compte 404 réserves.", undefined, /^Le lot 4 compte 404 réserves\.$/],
])("%j is told as %s", (message, errorType, text) => {
  expect(streamErrorText(message, errorType)).toMatch(text)
})

// A `null` means that no sentence is fit for the status. In the last case the source has 183
// characters, and the result must end in an ellipsis that follows neither a space nor a comma.
test.each([
  ["Je lis le CCTP du lot 3. Je vérifie les plans de la toiture.", "Je vérifie les plans de la toiture."],
  [
    "Je vérifie les montants du lot 2.\nThe items are consistent with the total.",
    "Je vérifie les montants du lot 2.",
  ],
  ["**Lecture des plans et de la notice**\nok", "Lecture des plans et de la notice"],
  ["Je lis le fichier /plans/rdc/toiture.pdf pour le lot.", null],
  ["Les lots 1, 2 et 3 sont dans le dossier.", null],
  ["je lis les plans de la toiture.", null],
  [
    `Je compare les offres du lot ${"et les variantes ".repeat(9)}.`,
    expect.stringMatching(/^.{61,140}[^\s,]…$/),
  ],
])("of %j the status keeps %s", (narration, sentence) => {
  expect(pickNarrationSentence(narration)).toEqual(sentence)
})

test("a failed step shows no technical text, and keeps it apart", () => {
  const trace = "Traceback (most recent call last)"
  expect(toolResultDisplay('{"error":"x"}', trace)).toEqual({
    status: "Error",
    resultDisplay: "Cette étape n'a pas abouti. Orvel poursuit avec ce qu'il a.",
    detailTechnique: `${trace}\n\n{"error":"x"}`,
  })
  // This record is cut before its closing quote and does not parse; its opening `{"error":"` is
  // enough to count as a failure. The detail is plain, so it is shown.
  expect(toolResultDisplay('{"error":"x', "Fichier illisible")).toMatchObject({
    status: "Error",
    resultDisplay: "Fichier illisible",
  })
  // The same trace stays visible here, because only a failed step has its technical text replaced.
  expect(toolResultDisplay('{"lots":3}', trace)).toMatchObject({ status: "Success", resultDisplay: trace })
})

test("the service's notes on time leave the answer", () => {
  const note = "⏱️ *Temps de l'étape écoulé : 2 min.*"
  const other = "⏱️ *Je continue l'analyse.*"
  // One blank line must remain between the two paragraphs, and nothing after the last.
  expect(cleanStepTimerNotes(`Avant.\n\n${note}\n\n${other}\n\nAprès.\n\n${note}\n`)).toBe("Avant.\n\nAprès.")
  expect(cleanStepTimerNotes("Avant.\n\n[COST_LIMIT] 12")).toMatch(
    /^Avant\.\n\n\*\*Réponse interrompue\.\*\*/,
  )
})
