/*
 * Holds prepared answers, each a function that yields steps one after the other: events to show,
 * pauses, a publication or a failure. The engine that plays them looks a scenario up by its key
 * and carries out each step before asking for the next. Most text passes through one generator
 * that cuts it into small timed pieces, as a model would send it.
 */
import type { RunEvent } from "#common/conversation/runEvents.ts"
import type { Draft } from "#backend/deliverables/draft.ts"

/**
 * The engine tells the kinds apart by the presence of a key, so an event must not have a field
 * named wait, publish, fail or breakConnection at its top level.
 */
export type Step =
  RunEvent | { wait: number } | { publish: Draft } | { fail: string } | { breakConnection: true }

const PACE_MS = 10

/**
 * Bold text, a table and a numbered list, so that cutting it into pieces also cuts each of these
 * marks.
 */
const ANSWER = `Les relevés d’étanchéité montent à **15 cm** au moins au-dessus de la protection.

| Ouvrage | Hauteur |
| --- | --- |
| Acrotère | 15 cm |
| Seuil de porte | 5 cm |

1. Vérifier l’engravure côté rue.
2. Reprendre le joint de l’angle nord.
`

/**
 * Functions rather than lists, so that each play starts afresh.
 */
export const SCENARIOS: Record<string, () => Iterable<Step>> = {
  /** Pieces of three characters, which cut words and markdown marks. */
  texte: () => speak(ANSWER, 3),

  outils: function* () {
    const search = { callId: "a", name: "search_local_files", titre: "Recherche dans les documents" }
    yield { type: "tool_call", ...search, detail: "relevés d’étanchéité" }
    yield { wait: 200 }
    // Joined to its search by the callId alone, since it carries no name.
    yield { type: "tool_progress", callId: "a", detail: "Lecture des nouveaux documents : 2 sur 5" }
    yield { wait: 200 }
    yield { type: "tool_result", ...search, summary: "4 passages", detail: "4 passages dans 5 documents" }
    for (const document of ["CCTP lot 03.docx", "Plan toiture.pdf"]) {
      const reading = { name: "read_project_docs", titre: "Lecture d’un document" }
      yield { type: "tool_call", ...reading, detail: document }
      yield { wait: 200 }
      // One reading succeeds and the other fails, with the same JSON error that the real reading
      // tool puts in its summary.
      const isDamaged = document.endsWith(".pdf")
      const summary = isDamaged ? '{"error":"Ce document n’a pas de texte lisible."}' : "3 200 caractères"
      yield { type: "tool_result", ...reading, summary, detail: isDamaged ? undefined : summary }
    }
    yield* speak(ANSWER, 12)
  },

  question: function* () {
    const question = "Quel lot faut-il analyser ?"
    const options = ["Lot 03 – Toiture", "Lot 04 – Menuiseries"].map((label) => ({ label, value: label }))
    yield* speak("J’ai trouvé deux marchés qui peuvent convenir.", 8)
    yield { type: "ask_user", question, payload: { questions: [{ id: "lot", text: question, options }] } }
  },

  plan: function* () {
    const tasks = ["Lire le CCTP", "Comparer aux plans", "Rédiger la synthèse"]
    // Runs once more than there are tasks: with three tasks, the first of four updates has one in
    // progress and two pending, and the last has all three completed.
    for (let done = 0; done <= tasks.length; done++) {
      const todos = tasks.map((content, index) => ({
        content,
        status:
          index < done
            ? ("completed" as const)
            : index === done
              ? ("in_progress" as const)
              : ("pending" as const),
      }))
      yield { type: "todo_update", todos }
      yield { type: "narration", text: `Je travaille sur le lot 3 et je vérifie les plans.` }
      yield { wait: 500 }
    }
    yield* speak(ANSWER, 12)
  },

  document: function* () {
    const title = "Note sur les relevés d’étanchéité"
    const writing = { callId: "p", name: "publier_livrable", titre: "Rédaction d’un livrable" }
    yield { type: "tool_call", ...writing, detail: title }
    // Between the call and its result, as in the real tool. The engine skips it when the turn
    // can't publish.
    yield { publish: { kind: "text", type: "NOTE", title, markdown: ANSWER } }
    yield { type: "tool_result", ...writing, summary: "Livrable enregistré.", detail: title }
    yield* speak("La note est prête.", 8)
  },

  coupure: function* () {
    // The 60 characters stop inside the word « au-dessus », so the connection breaks in
    // mid-sentence, after eight pieces.
    yield* speak(ANSWER.slice(0, 60), 8)
    yield { breakConnection: true }
  },

  erreur: function* () {
    yield* speak(ANSWER.slice(0, 60), 8)
    // Comes after some text, so the failure must be shown beside an answer already begun.
    yield { fail: "Le modèle de langage ne répond pas. Réessayez dans un instant." }
  },

  /** 200 pieces a second for a minute. */
  long: function* () {
    for (let paragraph = 1; paragraph <= 150; paragraph++) {
      yield* speak(`## Point ${paragraph}\n\n${ANSWER}\n`, 4, 4)
    }
  },
}

/**
 * Cuts by position, without regard for words. « La note est prête. » has 18 characters and gives
 * pieces of 8, 8 and 2, each followed by a pause, even the last. The length must be above zero, or
 * the loop would not advance; an empty text yields nothing.
 */
function* speak(text: string, length: number, pace = PACE_MS): Iterable<Step> {
  for (let start = 0; start < text.length; start += length) {
    yield { type: "token", text: text.slice(start, start + length) }
    yield { wait: pace }
  }
}
