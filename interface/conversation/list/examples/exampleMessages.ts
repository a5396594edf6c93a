/*
 * Builds a conversation of any length from a few fixed texts, the same at each call for the same
 * count. Each turn takes its question, tools and answer from its own number, by cycles of
 * different lengths, so that short and very tall rows alternate. The rows serve both as the list
 * to open and as the source of a streamed answer.
 */
import type { ToolItem } from "../../stream/toolItems.ts"
import type { UiMessage } from "../../messages/uiMessage.ts"

const QUESTIONS = [
  "Où en est le lot 03 ?",
  "Prépare le compte rendu de la réunion de jeudi. Reprends les réserves ouvertes, ce que chaque entreprise a promis, et ce qui bloque la pose de l’étanchéité. Garde le ton des comptes rendus précédents : phrases courtes, un responsable et une date par action.",
  "Et le voile V12 ?",
  "Compare ces deux devis, poste par poste.\n\n[[ORVEL_FILES]]\n/chantier/devis/Bâti Sud – reprise du voile V12.pdf\n/chantier/devis/Maçonnerie Perrin.xlsx",
]

const PARAGRAPH =
  "La fissure ne menace pas l’ouvrage, mais l’étanchéité ne peut pas être posée avant la reprise. Bâti Sud propose une injection de résine le mardi 18, une fois la dalle haute du R+1 décoffrée."

const ANSWERS = [
  "Le gros œuvre tient son planning, à **trois jours près**.",
  `## Ce qui reste à faire

1. Faire valider la reprise du voile par le bureau de contrôle
2. Demander à Bâti Sud un devis *détaillé*, avec le temps passé
3. Prévenir l’électricien : la réservation du R+2 est à reprendre

${PARAGRAPH}`,
  `${PARAGRAPH}

| Poste | Marché | Avancement | Situation n° 9 |
| --- | ---: | ---: | ---: |
| Fondations | 118 400,00 € | 100 % | 0,00 € |
| Voiles et planchers | 241 951,00 € | 72 % | 38 712,16 € |
| **Total** | **360 351,00 €** | **78 %** | **38 712,16 €** |

${PARAGRAPH}`,
  Array.from({ length: 9 }, (_, index) => `### Lot ${index + 1}\n\n${PARAGRAPH}`).join("\n\n"),
]

/**
 * The first tool fails and the others succeed, so a card shows both outcomes. `callId` is left out
 * here because the same three tools come back in many turns, and each turn gives them its own.
 */
const TOOLS = ["Plan toiture.pdf", "CCTP lot 03.docx", "Compte rendu n° 14.pdf"].map(
  (description, index): Omit<ToolItem, "callId"> => ({
    name: "Lecture d’un document",
    toolName: "read_project_docs",
    description,
    status: index === 0 ? "Error" : "Success",
    resultDisplay: index === 0 ? "Ce document n’a pas de texte lisible." : "3 200 caractères",
  }),
)

/** A long correspondence with rows of very different heights: a question, sometimes some work, an answer. */
export function exampleMessages(conversationId: string, count: number): UiMessage[] {
  const rows: UiMessage[] = []
  // Without a zone, this is read as local time. Turns follow each other by ten minutes, and the
  // rows of one turn share their time.
  const start = Date.parse("2026-05-11T08:00:00")
  for (let turn = 0; rows.length < count; turn++) {
    const common = (name: string) => ({
      id: `${turn}-${name}`,
      msg_id: `${turn}-${name}`,
      conversation_id: conversationId,
      createdAt: start + turn * 600_000,
      status: "finish" as const,
    })
    const question = QUESTIONS[turn % QUESTIONS.length]!
    rows.push({ ...common("question"), type: "text", position: "right", content: { content: question } })
    // Turns 1, 4, 7 and so on have tools, so three turns make seven rows.
    if (turn % 3 === 1)
      rows.push({
        ...common("outils"),
        type: "tool_group",
        position: "left",
        content: TOOLS.map((tool, index) => ({ ...tool, callId: `${turn}-${index}` })),
      })
    // The four answers come in the order 1, 0, 3, 2 and then again. The number at the end keeps
    // repeated answers apart.
    const answer = `${ANSWERS[(turn * 7 + 1) % ANSWERS.length]!}\n\nRéponse ${turn + 1}.`
    rows.push({ ...common("reponse"), type: "text", position: "left", content: { content: answer } })
  }
  // A turn is pushed whole and may go past the count: for 3, two turns give five rows, and the cut
  // ends the list on the second question.
  return rows.slice(0, count)
}
