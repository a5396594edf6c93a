/*
 * Sends refused answers through `jsonOrThrow` and the errors it throws through `classifyError`,
 * comparing the two sentences that can result: the error's own message and the one built around
 * the action. The second table feeds `classifyError` errors of other origins and checks the cause
 * and the next step it picks.
 */
import { expect, test } from "vitest"
import { classifyError, ErreurHttp, jsonOrThrow, NETWORK_TEXT, SESSION_TEXT } from "./httpErrors.ts"
import { SessionExpiredError } from "./sessionExpiry.ts"

const GENERIC =
  "Impossible de sauvegarder la réserve pour le moment. Rien n’a été perdu. Réessayez dans un instant ; si cela persiste, contactez le support."
const READ_ONLY = "Ce module est en lecture seule pour vous sur ce projet : rien n’a été modifié."

/**
 * Turns the expected rejection into a value. An accepted answer throws in the first handler, which
 * the second handler of the same `then` does not catch, so the test fails instead of examining
 * that error.
 */
function refusal(status: number, body: string): Promise<ErreurHttp> {
  return jsonOrThrow(new Response(body, { status })).then(
    () => {
      throw new Error("The answer was taken as OK.")
    },
    (error: ErreurHttp) => error,
  )
}

// `CR_MODIFIE` is a bare code, so the message falls back to the sentence for 409 and the
// classification to the generic one. The blanks around "Le lot est vide." survive, because
// trimming serves the checks and not the result.
test.each([
  [
    409,
    '{"error":"CR_MODIFIE","code":"CR_MODIFIE"}',
    "Cet élément a changé entre-temps : rechargez l’écran, puis recommencez.",
    GENERIC,
  ],
  [
    500,
    "<html>",
    "Le service de Orvel a rencontré un problème. Rien n’a été perdu : réessayez dans un instant.",
    GENERIC,
  ],
  [403, JSON.stringify({ error: READ_ONLY, code: "LECTURE_SEULE" }), READ_ONLY, READ_ONLY],
  [418, '{"error":"  "}', "La demande n’a pas abouti. Réessayez dans un instant.", GENERIC],
  [422, '{"error":" Le lot est vide. "}', " Le lot est vide. ", " Le lot est vide. "],
  [401, '{"error":"NO_TOKEN"}', SESSION_TEXT, SESSION_TEXT],
])("an answer %i %s reads %s", async (status, body, message, classified) => {
  const error = await refusal(status, body)
  expect(error).toMatchObject({ name: "ErreurHttp", statut: status, message })
  expect(classifyError(error, "sauvegarder la réserve").texte).toBe(classified)
})

test.each([
  [new SessionExpiredError(), "session", "reconnecter"],
  [new ErreurHttp(403, { code: "UNAUTHORIZED" }), "session", "reconnecter"],
  [new TypeError("Failed to fetch"), "reseau", "reessayer"],
  [new Error("connect ECONNREFUSED 127.0.0.1:3100"), "reseau", "reessayer"],
  [new ErreurHttp(503), "service", "reessayer"],
  ["panne", "service", "reessayer"],
])("%s is a failure of the %s", (error, cause, geste) => {
  const classified = classifyError(error, "lire le journal")
  expect(classified).toMatchObject({ cause, geste })
  if (cause === "reseau") expect(classified.texte).toBe(NETWORK_TEXT)
})
