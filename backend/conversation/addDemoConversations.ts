/*
 * Fills a demonstration project with finished conversations, so that its history isn't empty. Each
 * prepared exchange becomes two messages under its conversation: the question, then an answer
 * carrying a journal of the documents it claims to have read. No model runs and no document is
 * opened: the texts and the journal are written by hand.
 */
import type { ToolEntry } from "#common/conversation/storedConversation.ts"
import type { DemoSite } from "#backend/demo/demoSite.ts"
import { conversations, messages } from "./conversationTables.ts"

/**
 * One question with its answer in markdown; each source becomes one reading in the answer's
 * journal.
 */
interface Exchange {
  question: string
  sources: string[]
  answer: string
}

/**
 * The answers quote figures and places from the demonstration documents, so a change in those
 * documents must be carried over here.
 */
const PAST: { id: string; title: string; exchanges: Exchange[] }[] = [
  {
    id: "demo-releves",
    title: "Hauteur des relevés d’étanchéité",
    exchanges: [
      {
        question: "Quelle hauteur de relevé d’étanchéité est demandée en toiture-terrasse ?",
        sources: ["CCTP lot 03 - Charpente couverture étanchéité.docx"],
        answer: `**15 cm au minimum** au-dessus de la protection, engravures comprises (CCTP lot 03, § 3.2 Relevés).

Une exception : **5 cm** au droit des seuils de portes-fenêtres du balcon filant, avec un caniveau à grille continu.`,
      },
      {
        question: "Et sur le chantier, c’est respecté ?",
        sources: ["Notes de visite n° 34.md"],
        answer: `Pas partout. À la dernière visite, les relevés de la terrasse nord mesuraient **11 cm côté édicule**. Toitures Rabelais doit les reprendre avant la mise en eau (Notes de visite n° 34, Toiture).`,
      },
    ],
  },
  {
    id: "demo-avenants",
    title: "Point sur les avenants en cours",
    exchanges: [
      {
        question: "Fais le point sur les avenants.",
        sources: ["Suivi des marchés.xlsx"],
        answer: `Trois avenants figurent au suivi des marchés (feuille « Avenants ») :

| Lot | Objet | Montant HT | État |
| --- | --- | ---: | --- |
| 02 | Reprise en sous-œuvre du mur mitoyen | 18 650 € | Signé |
| 03 | Ligne de vie en toiture | 6 420 € | En attente de signature |
| 04 | Vitrage retardateur d’effraction | 9 300 € | Refusé |

**À faire** : relancer la signature de l’avenant du lot 03.`,
      },
    ],
  },
  {
    id: "demo-fondations",
    title: "Précautions près du mur mitoyen",
    exchanges: [
      {
        question: "Quelles précautions pour terrasser près du mur du voisin ?",
        sources: ["Étude géotechnique G2 PRO.pdf"],
        answer: `À moins de 3 m du mur du 16 rue des Tanneurs, fondé à 0,80 m seulement (étude G2 PRO, page 3) :

- terrasser par **passes alternées de 2 m** ;
- faire établir un **constat d’huissier** avant les travaux ;
- surveiller le mur par cibles : alerte à **5 mm**, arrêt à **10 mm**.`,
      },
    ],
  },
]

export function addDemoConversations({ records, project }: DemoSite): void {
  for (const { id, title, exchanges } of PAST) {
    // The conversation comes first because its messages need it as their parent. Its id is the
    // fixed one from the list, unlike those of the answers.
    const parent = records.create(conversations, { title }, { project: project.id, id })
    for (const { question, sources, answer } of exchanges) {
      // Drawn before the record exists because it serves twice: as the id of the answer and as the
      // run named in its checkpoint. The two must stay equal.
      const runId = crypto.randomUUID()
      const contentJson = { checkpoint: { runId }, toolJournal: sources.map(readingOf) }
      // The question is created before its answer, in the order of the exchange.
      records.create(
        messages,
        { role: "user", contentText: question, contentJson: null, mode: null },
        { parent },
      )
      records.create(
        messages,
        { role: "assistant", contentText: answer, contentJson, mode: "normal" },
        { parent, id: runId },
      )
    }
  }
}

/**
 * Shapes a source as a completed reading, under the name of the real reading tool. The numbers
 * start again with each answer, so lecture-1 is unique only within one journal.
 */
function readingOf(document: string, index: number): ToolEntry {
  return {
    name: "read_project_docs",
    titre: "Lecture d’un document",
    callId: `lecture-${index + 1}`,
    detailAppel: document,
    result: "Document lu.",
    detailResultat: "Document lu en entier",
  }
}
