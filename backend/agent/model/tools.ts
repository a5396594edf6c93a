/*
 * Defines the tools that a model may call on a project: search, list and read its documents,
 * question the user, keep a plan and publish a deliverable. Each is declared through one helper
 * that checks the input against its schema before running it. A run has two outlets: events told
 * to the page as the work goes on, and the returned text, which goes to the model. The documents
 * and the right to publish come from the turn, so the tools hold no state between calls.
 */
import { z } from "zod"
import { PLAN_STATUSES } from "#common/conversation/runEvents.ts"
import { TEXT_TYPES } from "#common/deliverables/deliverable.ts"
import { counted } from "#common/texts/plurals.ts"
import type { Passage } from "../documents/documentIndex.ts"
import type { Tell, Turn } from "../engine.ts"
import { searchDocuments } from "../searchDocuments.ts"
import { cutPiece } from "./cutPiece.ts"
import { material } from "./material.ts"

/**
 * The input is unknown here because tools of different shapes share one list; the schema beside it
 * is what narrows it.
 */
export interface Tool {
  name: string
  description: string
  input: z.ZodType
  /** Answers what the model reads, or nothing when the turn ends there. */
  run(input: unknown, turn: Turn, tell: Tell, callId: string): Promise<string | undefined>
}

/**
 * The most passages asked of one search.
 */
const PASSAGES = 15
/**
 * The most documents named in one listing; the count above them still covers all that match.
 */
const LISTED = 400

/**
 * Ties the type of run's input to its schema, then hides that type so that tools fit in one array.
 * Input that breaks the schema throws at once, before a promise exists, so a caller must guard the
 * call itself and not only the promise.
 */
export function tool<Input>(declared: {
  name: string
  description: string
  input: z.ZodType<Input>
  run(input: Input, turn: Turn, tell: Tell, callId: string): Promise<string | undefined>
}): Tool {
  // The new run replaces the one copied by the spread, and parsing also fills in defaults: a
  // reading without debut starts at 0.
  return { ...declared, run: (input, ...rest) => declared.run(declared.input.parse(input), ...rest) }
}

const searchTool = tool({
  name: "search_local_files",
  description:
    "Cherche des passages dans les documents du projet (PDF, Word, classeurs, textes). Donne les mots que le document emploierait, pas une phrase.",
  input: z.object({
    recherche: z.string(),
    document: z.string().optional().describe("Nom exact d’un document, pour ne chercher que dans celui-ci."),
  }),
  async run({ recherche, document }, { documents }, tell, callId) {
    const among = document === undefined ? undefined : [document]
    // Tells the call, its progress and its result itself, so telling them here too would show the
    // search twice.
    const found = await searchDocuments(
      documents,
      { question: recherche, limit: PASSAGES, among },
      tell,
      callId,
    )
    const notes = [
      found.unread > 0 && `${found.unread} documents ne sont pas encore lus.`,
      found.withoutText.length > 0 && `Sans texte lisible : ${found.withoutText.slice(0, 20).join(", ")}.`,
    ]
    // The fallback appears only when there are neither passages nor notes; unread documents alone
    // are enough to replace it.
    return [...found.passages.map(quote), ...notes].filter(Boolean).join("\n\n") || "Aucun passage trouvé."
  },
})

const listTool = tool({
  name: "list_local_recursive",
  description: "Donne la liste des documents du projet, avec leur taille et leur date.",
  input: z.object({ contient: z.string().optional().describe("Partie du nom ou du dossier.") }),
  async run({ contient = "" }, { documents }, tell, callId) {
    const step = { callId, name: "list_local_recursive", titre: "Liste des documents" }
    tell({ type: "tool_call", ...step, detail: contient })
    // Both sides are lowered, so case doesn't matter. Without a filter the wanted text is empty,
    // which every name includes.
    const wanted = contient.toLowerCase()
    const all = (await documents.list()).filter(({ name }) => name.toLowerCase().includes(wanted))
    const summary = counted(all.length, "document")
    tell({ type: "tool_result", ...step, summary, detail: summary })
    const lines = all
      .slice(0, LISTED)
      .map(({ name, size, modified }) => `${name} (${Math.ceil(size / 1024)} Ko, ${dayOf(modified)})`)
    return [summary, ...lines].join("\n")
  },
})

const readTool = tool({
  name: "read_project_docs",
  description: "Lit le texte d’un document, en entier ou par morceaux.",
  input: z.object({
    document: z.string().describe("Nom exact, tel que la liste ou la recherche le donne."),
    debut: z.number().int().min(0).default(0).describe("Où reprendre la lecture."),
  }),
  async run({ document, debut }, { documents }, tell, callId) {
    const step = { callId, name: "read_project_docs", titre: "Lecture d’un document" }
    tell({ type: "tool_call", ...step, detail: document.split("/").at(-1) })
    const passages = await documents.read(document)
    // Covers two cases that the next line tells apart: no passages at all for an unknown name, and
    // an empty list for a document without text.
    if (!passages?.length) {
      const error = passages ? "Ce document n’a pas de texte lisible." : "Aucun document ne porte ce nom."
      // The page gets the error as JSON in the summary, while the model gets it as a plain answer
      // and can go on with another name.
      tell({ type: "tool_result", ...step, summary: JSON.stringify({ error }), detail: error })
      return error
    }
    const text = withPlaces(passages)
    // The offset counts in the text with its place marks included, so changing those marks moves
    // the positions already given to the model.
    const { piece, rest, summary } = cutPiece(text, debut)
    tell({ type: "tool_result", ...step, summary, detail: `${summary} sur ${text.length}` })
    return [material("document", { nom: document }, piece), rest].filter(Boolean).join("\n\n")
  },
})

const askTool = tool({
  name: "ask_user",
  description: "Pose une question à l’utilisateur et attend sa réponse. Termine ton tour.",
  input: z.object({
    question: z.string(),
    choix: z
      .array(z.string())
      .max(6)
      .default([])
      .describe("Réponses proposées ; aucune pour une réponse libre."),
  }),
  // Returns nothing, which ends the turn: the user's reply is not awaited here. With no choices
  // the options are empty, for a free answer.
  async run({ question, choix }, _turn, tell) {
    const options = choix.map((label) => ({ label, value: label }))
    tell({
      type: "ask_user",
      question,
      payload: { questions: [{ id: "question", text: question, options }] },
    })
    return undefined
  },
})

const planTool = tool({
  name: "manage_tasks",
  description: "Tient le plan de travail montré à l’utilisateur. Donne toujours toutes les étapes.",
  input: z.object({ taches: z.array(z.object({ content: z.string(), status: z.enum(PLAN_STATUSES) })) }),
  async run({ taches }, _turn, tell) {
    // The list is sent as given and not merged with an earlier one, which is why the description
    // asks for all the steps.
    tell({ type: "todo_update", todos: taches })
    return "Plan à jour."
  },
})

const publishTool = tool({
  name: "publier_livrable",
  description:
    "Écrit un document pour le projet : un texte que l’utilisateur pourra modifier, un document Word, ou un classeur. Il est aussi déposé dans le dossier du projet.",
  input: z.discriminatedUnion("kind", [
    z.object({
      kind: z.literal("text"),
      title: z.string().min(1),
      type: z.enum(TEXT_TYPES).describe("NC : non-conformité. CR : compte rendu. OS : ordre de service."),
      markdown: z.string().min(1),
    }),
    z.object({ kind: z.literal("word"), title: z.string().min(1), markdown: z.string().min(1) }),
    z.object({
      kind: z.literal("workbook"),
      title: z.string().min(1),
      sheets: z
        .array(
          z.object({
            name: z.string(),
            rows: z
              .array(z.array(z.union([z.string(), z.number(), z.boolean(), z.null()])))
              .describe("La première ligne porte les titres des colonnes."),
          }),
        )
        .min(1),
    }),
  ]),
  async run(draft, { publish }, tell, callId) {
    const step = { callId, name: "publier_livrable", titre: "Rédaction d’un livrable" }
    tell({ type: "tool_call", ...step, detail: draft.title })
    // The assertion holds because toolsFor offers this tool only when the turn can publish.
    // Success is told after the wait, so a failed publication never shows as saved.
    await publish!(draft)
    tell({ type: "tool_result", ...step, summary: "Livrable enregistré.", detail: draft.title })
    return "Livrable enregistré."
  },
})

/**
 * The first five tools are offered in every turn; publishing depends on the turn.
 */
export function toolsFor({ publish }: Turn): Tool[] {
  return [searchTool, listTool, readTool, askTool, planTool, ...(publish ? [publishTool] : [])]
}

function quote({ document, place, text }: Passage): string {
  return material("passage", { document, place }, text)
}

/** The text in one piece, each new page, sheet or heading announced once. */
function withPlaces(passages: Passage[]): string {
  // A place is announced when it differs from that of the passage just before. Passages on page 1,
  // page 1 and page 2 give two marks, before the first and the third. The first passage has no
  // predecessor, so its place is always announced.
  return passages
    .map(({ place, text }, index) =>
      place && place !== passages[index - 1]?.place ? `[${place}]\n${text}` : text,
    )
    .join("\n")
}

/**
 * The day in UTC, as 2026-01-31; a time that is not a valid date throws.
 */
function dayOf(time: number): string {
  return new Date(time).toISOString().slice(0, 10)
}
