/*
 * Checks the path from dictated gestures to a changed planning, and the texts around it. `dictate`
 * applies gestures to one small shared planning and rewrites the result with names, so
 * expectations read like an outline. Two further tests cover the sentences about requested dates
 * that the schedule moved, and the planning written as text for the assistant.
 */
import { describe, expect, it } from "vitest"
import type { PlanningContent } from "../planning.ts"
import { requestedDateDeviations } from "../requestedDates.ts"
import { outlineList } from "../schedule/outline.ts"
import { computeSchedule } from "../schedule/scheduler.ts"
import { links, linkTexts, outlineTexts, tasks } from "../testing/contents.ts"
import { applyAssistantGestures } from "./applyGestures.ts"
import type { AssistantGesture } from "./gestures.ts"
import { planningAsText } from "./planningAsText.ts"

const lots = [
  { id: "gros", num: "03", designation: "Gros œuvre" },
  { id: "cloisons", num: "5", designation: "Cloisons" },
]
/**
 * x lies under S, and B starts with A (DD). Each test starts from this same content.
 */
const content: PlanningContent = {
  taches: tasks({ A: 5, S: 1, x: { parentId: "S" }, B: 3 }),
  liens: links("A>B DD"),
}
/**
 * Gives the row numbers that the gestures use: 1 is A, 2 is S, 3 is x and 4 is B.
 */
const rows = ["A", "S", "x", "B"]

/**
 * New rows get their ids from `newTask`, so links and touched rows are shown by name instead.
 */
function dictate(...gestures: AssistantGesture[]) {
  const result = applyAssistantGestures(content, gestures, {
    idDuNumero: (numero) => rows[numero - 1],
    choisie: "A",
    lots,
    // Only marks the date with the shift; no calendar is involved in these tests.
    decaler: (date, days) => `${date}+${days}`,
  })
  if (!result.ok) return { erreur: result.erreur, contenu: undefined }
  const names = new Map(result.contenu.taches.map(({ id, nom }) => [id, nom]))
  const named = result.contenu.liens.map((lien) => ({
    ...lien,
    predecesseurId: names.get(lien.predecesseurId)!,
    successeurId: names.get(lien.successeurId)!,
  }))
  return {
    ...result,
    outline: outlineTexts(outlineList(result.contenu)),
    liens: linkTexts({ ...result.contenu, liens: named }),
    touchees: result.touchees.map((id) => names.get(id)),
  }
}

describe("a dictated sentence", () => {
  it("inserts rows one after the other, and links them by the names it gave", () => {
    // "cloisons" goes after A, the chosen row, and "enduits" after "cloisons". Number 4 still
    // means B although rows were inserted above it, and the last gesture replaces the A>B DD link
    // with FD.
    const result = dictate(
      { op: "inserer", nom: "cloisons", duree: 15, lot: "lot 5", couleur: "bleu", cle: "c" },
      { op: "inserer", nom: "enduits", commenceLe: "2025-03-10" },
      { op: "inserer", nom: "y", sous: "2" },
      { op: "lier", de: 4, vers: "c", decalagePct: 40 },
      { op: "lier", de: 1, vers: 4 },
    )
    expect(result).toMatchObject({
      outline: ["A", "cloisons", "enduits", "S", "  x", "  y", "B"],
      liens: ["B>cloisons FD+40%", "A>B FD"],
      touchees: ["cloisons", "enduits", "y", "B"],
      resume: "3 lignes ajoutées, 2 liaisons",
      datesDemandees: [{ nom: "enduits", jour: "2025-03-10", imposee: true }],
    })
    expect(result.contenu!.taches.find(({ nom }) => nom === "cloisons")).toMatchObject({
      duree: 15,
      lotId: "cloisons",
      couleur: "#3b82f6",
    })
  })

  it("changes, copies, repeats, unlinks and deletes", () => {
    // The unlinking names the ends in reverse and still removes A>B. The blank name makes the copy
    // keep "A", and the A>A link joins the task to that copy. x is repeated under B before S is
    // deleted along with its own x, so one x remains.
    expect(
      dictate(
        { op: "modifier", tache: 1, duree: 5000, avancement: 120, lot: "œuvre" },
        { op: "delier", de: 4, vers: 1 },
        { op: "dupliquer", tache: 1, nom: "", decalage: 2 },
        { op: "repeter", source: 2, vers: [4] },
        { op: "supprimer", tache: 2 },
      ),
    ).toMatchObject({
      outline: ["A", "A", "B", "  x"],
      liens: ["A>A DD+2"],
      resume: "1 ligne modifiée, 2 copies, 1 ligne supprimée",
      avertissements: ["« S » supprimée."],
    })
    // Removed links aren't counted, so the summary says that nothing changed although the link is
    // gone.
    expect(dictate({ op: "delier", de: 1, vers: 4 })).toMatchObject({ liens: [], resume: "Rien à changer." })
  })

  it("tells what it didn't understand", () => {
    // The lone unknown lot gives one remark, not two; the unknown colour gives the general one.
    expect(
      dictate(
        { op: "modifier", tache: 1, lot: "42" },
        { op: "modifier", tache: 1, couleur: "arc-en-ciel" },
        { op: "inserer", nom: "z", lot: "42" },
      ),
    ).toMatchObject({
      avertissements: [
        "Lot « 42 » inconnu.",
        "« A » : aucun changement compris, rien n’est modifié.",
        "Lot « 42 » inconnu : « z » reste sans lot.",
      ],
    })
  })

  // The `as never` cases leave out fields that the types require, as an answer of the assistant
  // could.
  it.each<[string, AssistantGesture[]]>([
    ["Je ne trouve pas la ligne « 250 » (prédécesseur).", [{ op: "lier", de: 250, vers: 1 }]],
    [
      "Je ne trouve pas la ligne « 1 » (à modifier).",
      [
        { op: "supprimer", tache: 1 },
        { op: "modifier", tache: 1, duree: 2 },
      ],
    ],
    ["Je ne trouve pas la ligne (à supprimer).", [{ op: "supprimer" } as never]],
    ["Une tâche ne peut pas se précéder elle-même.", [{ op: "lier", de: 1, vers: 1 }]],
    ["Cette phrase n’a pas pu s’appliquer.", [{ op: "inserer" } as never]],
    ["Cette phrase n’a pas pu s’appliquer.", [{ op: "repeter", source: 2 } as never]],
  ])("changes nothing: %s", (erreur, gestures) => {
    // A valid change goes first, so each case also shows that a later refusal discards earlier
    // work.
    expect(dictate({ op: "modifier", tache: 4, duree: 9 }, ...gestures)).toEqual({ erreur })
  })
})

// A takes Monday 3 to Friday 7 March, so "end" runs from the 10th to the 11th. Its requested start
// is kept and gets no sentence, its requested finish on the 12th does. "gone" has no task and is
// passed over: five requests, three sentences.
it("explains the requested dates that the schedule didn't keep", () => {
  const taches = tasks({
    A: 5,
    early: { contrainte: "DEBUT_AU_PLUS_TOT_LE", contrainteLe: "2025-02-03" },
    forced: { contrainte: "DOIT_COMMENCER_LE", contrainteLe: "2025-03-04" },
    end: { duree: 2 },
  })
  const schedule = computeSchedule({ debutLe: "2025-03-03", chomes: [] }, taches, links("A>forced", "A>end"))
  if (!schedule.ok) throw new Error(schedule.erreur)
  const asked = (nom: string, jour: string, more = {}) => ({ id: nom, nom, jour, ...more })
  const requested = [
    asked("early", "2025-02-03", { imposee: false }),
    asked("forced", "2025-03-04", { imposee: true }),
    asked("end", "2025-03-10"),
    asked("end", "2025-03-12", { borne: "fin", imposee: true }),
    asked("gone", "2025-03-12"),
  ]
  expect(requestedDateDeviations(requested, (id) => schedule.taches.get(id), "2025-03-03")).toEqual([
    "« early » commence le 03/03/2025, pas le 03/02/2025 demandé : le planning démarre le 03/03/2025 ; dites « commence le » pour imposer la date.",
    "« forced » est posée au 04/03/2025 demandé, mais : Les liens la feraient commencer après la date imposée.",
    "« end » finit le 11/03/2025, pas le 12/03/2025 collé : le calendrier ou les liens la déplacent.",
  ])
})

it("writes the planning as text", () => {
  const row = {
    t: tasks({ x: { nom: "Cloisons", duree: 15, lotId: "cloisons" } })[0]!,
    debut: "2025-03-03",
    fin: "2025-03-21",
  }
  // c has no number below, so its link is written with "?".
  const entering = links("a>x", "b>x DD+2", "c>x FF-30%")
  const numbers = new Map([
    ["a", 11],
    ["b", 9],
  ])
  expect(
    planningAsText(
      [
        { ...row, numero: 12, niveau: 2, recapitulative: false },
        { ...row, t: tasks({ S: 5 })[0]!, numero: 13, niveau: 0, recapitulative: true },
      ],
      entering,
      (id) => numbers.get(id),
      lots,
    ),
  ).toBe(
    "12 | ····Cloisons | 15 j | 03/03→21/03 | préd 11FD;9DD+2;?FF-30% | lot 5\n13 | ▸S | 5 j | 03/03→21/03",
  )
})
