/*
 * Checks the edits of rows, outline, links and copies on small contents written as tables of
 * names. Edits return a new content or a refusal with its message; `taken` unwraps the former and
 * throws on the latter, so a chain of edits stops at the first unexpected refusal. Outcomes are
 * mostly compared as indented outlines and short link texts. One property test replays random
 * indents and outdents to show that they keep the reading order.
 */
import * as fc from "fast-check"
import { describe, expect, it } from "vitest"
import type { PlanningContent, PlanningEditResult } from "../planning.ts"
import { childrenOf, collapsedForLevel, descendantsOf, outlineList } from "../schedule/outline.ts"
import { validContent } from "../testing/anyContent.ts"
import { links, linkTexts, outlineTexts, tasks } from "../testing/contents.ts"
import { appendContent } from "./appendContent.ts"
import { checkEdit } from "./checkEdit.ts"
import { copyClip, duplicateShifted, insertClip, repeatUnder } from "./clips.ts"
import { linkChain, linkPair, setPredecessors, unlinkTasks } from "./linkEdits.ts"
import { indentTasks, moveTask, outdentTasks } from "./outlineEdits.ts"
import { deleteTasks, insertBuildings, insertTask, patchTask } from "./rowEdits.ts"

function content(rows: Parameters<typeof tasks>[0], ...liens: string[]): PlanningContent {
  return { taches: tasks(rows), liens: links(...liens) }
}

function taken(result: PlanningEditResult): PlanningContent {
  if (!result.ok) throw new Error(result.erreur)
  return result.contenu
}

const outline = (result: PlanningEditResult) => outlineTexts(outlineList(taken(result)))

/** Links with the names of their tasks, those of copies followed by ’. */
function namedLinks(result: PlanningEditResult, original: PlanningContent): string[] {
  const { taches, liens } = taken(result)
  // A row counts as a copy when its id was absent from the original content, so names may repeat.
  // Two copies of x both read x’.
  const known = new Set(original.taches.map((tache) => tache.id))
  const names = new Map(taches.map(({ id, nom }) => [id, known.has(id) ? nom : `${nom}’`]))
  const named = liens.map((lien) => ({
    ...lien,
    predecesseurId: names.get(lien.predecesseurId)!,
    successeurId: names.get(lien.successeurId)!,
  }))
  return linkTexts({ taches, liens: named })
}

/**
 * One plain finish-to-start link with a lag and one start-to-start link, so a test can see which
 * kind an edit touches.
 */
const chain = content({ A: 5, B: 5, C: 5 }, "A>B FD+2", "B>C DD")
const nested = content({
  P: 1,
  a: { parentId: "P" },
  b: { parentId: "P" },
  c: { parentId: "P" },
  Q: 1,
})

describe("rows", () => {
  it("inserts a row into a finish-to-start chain, and leaves other links as they were", () => {
    const inserted = insertTask(chain, "A", { nom: "new" })
    expect(outline(inserted)).toEqual(["A", "new", "B", "C"])
    // The lag of A>B moves to the link that leaves the new row; the link that enters it has none.
    expect(namedLinks(inserted, chain)).toEqual(["A>new’ FD", "new’>B FD+2", "B>C DD"])
    expect(taken(inserted).taches.find(({ id }) => id === inserted.selection[0])!.nom).toBe("new")

    expect(outline(insertTask(chain, "C", { nom: "new" }))).toEqual(["A", "B", "C", "new"])
    // B leads to C by a start-to-start link, which an insertion must not split.
    expect(taken(insertTask(chain, "B")).liens).toEqual(chain.liens)
    // The new row takes the parent of the row that it follows.
    expect(outline(insertTask(nested, "a", { nom: "new" }))).toEqual(["P", "  a", "  new", "  b", "  c", "Q"])
    // Without a row to follow, the new one goes to the end of the top level.
    expect(outline(insertTask(nested, null, { nom: "new" })).at(-1)).toBe("new")
  })

  it("inserts buildings with their levels", () => {
    const buildings = [
      { id: "1", nom: "Bât. 1", niveaux: [{ nom: "RDC" }, { nom: "R+1" }] },
      { id: "2", nom: "Bât. 2", niveaux: [] },
    ]
    const result = insertBuildings(chain, "A", buildings)
    // The buildings become siblings of A, in the order given; one without levels is a row with
    // nothing below it.
    expect(outline(result)).toEqual(["A", "Bât. 1", "  RDC", "  R+1", "Bât. 2", "B", "C"])
    expect(insertBuildings(chain, null, [])).toEqual({
      ok: false,
      erreur: "Choisissez au moins un bâtiment.",
    })
  })

  it("deletes a summary with all that it holds and their links", () => {
    // One link lies inside P and the other leaves it, and both must go, or a link would name a
    // deleted task.
    const linked = { ...nested, liens: links("a>b", "c>Q") }
    const result = deleteTasks(linked, ["P"])
    expect([outline(result), taken(result).liens]).toEqual([["Q"], []])
    expect(descendantsOf(nested, "P")).toEqual(["a", "b", "c"])
  })

  it("keeps what this version doesn't know of a task or a link", () => {
    // The clone keeps the extra keys out of `chain`, which other tests share.
    const stored = structuredClone(chain)
    Object.assign(stored.taches[0]!, { inconnu: 1 })
    Object.assign(stored.liens[0]!, { inconnu: 2 })
    const renamed = taken(patchTask(stored, "A", { nom: "Z" }))
    const relinked = setPredecessors(renamed, "B", [
      { predecesseurId: "A", type: "FF", decalage: 0, decalagePct: null },
    ])
    expect(taken(relinked).taches[0]).toMatchObject({ nom: "Z", inconnu: 1 })
    // The replaced link moves to the end of the list. It keeps its unknown key, while its type and
    // lag come from the new link.
    expect(taken(relinked).liens).toEqual([stored.liens[1], { ...links("A>B FF")[0], inconnu: 2 }])
  })

  it("folds the summaries below a level, and shows at the top a task whose summary is gone", () => {
    const deep = content({ S: 1, T: { parentId: "S" }, x: { parentId: "T" }, lost: { parentId: "gone" } })
    // Level 1 leaves only top rows visible, so S and T are both folded; level 2 folds T alone;
    // level 3 and null fold nothing.
    expect([1, 2, 3, null].map((level) => collapsedForLevel(deep, level))).toEqual([
      ["S", "T"],
      ["T"],
      [],
      [],
    ])
    expect(outlineTexts(outlineList(deep))).toEqual(["S", "  T", "    x", "lost"])
    // `childrenOf` matches the parent exactly, so it leaves out the orphan that the outline shows
    // at the top.
    expect(childrenOf(deep, null).map(({ id }) => id)).toEqual(["S"])
  })
})

describe("outline", () => {
  it("indents rows together under the row above them, after its children", () => {
    // The ids come in reverse, yet B stays above C: outline order decides, not the order of
    // selection.
    expect(outline(indentTasks(chain, ["C", "B"]))).toEqual(["A", "  B", "  C"])
    // x has rank 7 among P's children, so Q must be ranked after it and not by the number of
    // children.
    const gaps = content({ P: 1, x: { parentId: "P", rang: 7 }, Q: { rang: 8 } })
    expect(outline(indentTasks(gaps, ["Q"]))).toEqual(["P", "  x", "  Q"])
    // The first row has no sibling above it that could become its parent.
    expect(indentTasks(chain, ["A"])).toEqual({
      ok: false,
      erreur: "« A » n’a pas de tâche au-dessus d’elle, au même niveau, pour la contenir.",
    })
  })

  // A row that moves out takes the siblings below it as children, so the reading order holds: once
  // b is out, c sits under b. In the last case P is already at the top and stays there, while c
  // has no sibling after it to take.
  it.each([
    [["b"], ["P", "  a", "b", "  c", "Q"]],
    [
      ["a", "b"],
      ["P", "a", "b", "  c", "Q"],
    ],
    [
      ["P", "c"],
      ["P", "  a", "  b", "c", "Q"],
    ],
  ])("outdents %s", (ids, expected) => {
    expect(outline(outdentTasks(nested, ids))).toEqual(expected)
  })

  it("moves a row among its siblings", () => {
    // The row moves with its subtree, past the whole of its neighbour.
    expect(outline(moveTask(nested, "P", 1))).toEqual(["Q", "P", "  a", "  b", "  c"])
    expect(moveTask(nested, "a", -1)).toEqual({ ok: true, contenu: nested, selection: ["a"] })
    // A move beyond the last place succeeds and returns the very same object, so a caller can tell
    // by identity that nothing changed.
    expect(taken(moveTask(nested, "c", 1))).toBe(nested)
    expect(moveTask(nested, "?", 1)).toEqual({ ok: false, erreur: "Ligne introuvable." })
  })

  it("never loses a row nor changes the order in which rows are read, but by a move", async () => {
    const gesture = fc.record({
      edit: fc.constantFrom(indentTasks, outdentTasks),
      rows: fc.uniqueArray(fc.nat(11), { minLength: 1 }),
    })
    await fc.assert(
      fc.property(validContent, fc.array(gesture, { minLength: 1, maxLength: 6 }), (start, gestures) => {
        // Links are left out because only the order of rows matters here.
        const read = ({ taches }: PlanningContent) => outlineList({ taches, liens: [] }).map(({ t }) => t.id)
        const end = gestures.reduce((current, { edit, rows }) => {
          // The numbers become ids such as "t3"; a gesture may name rows that can't be moved.
          const ids = rows.map((row) => `t${row}`)
          const result = edit(current, ids)
          // A refused gesture leaves the content as it was, and the sequence goes on.
          return result.ok ? result.contenu : current
        }, start)
        expect(read(end)).toEqual(read(start))
      }),
    )
  })

  it("leaves it to the schedule to refuse a summary linked to what it holds", () => {
    // B goes under A although A>B links them. The indent itself succeeds; only `checkEdit` finds
    // the conflict, so a caller must run it before keeping such an edit.
    const indented = taken(indentTasks(chain, ["B"]))
    expect(checkEdit({ debutLe: "2025-03-03", chomes: [] }, indented)).toEqual({
      ok: false,
      erreur: "« A » et « B » : une tâche ne se lie pas à sa tâche récapitulative.",
    })
  })
})

describe("links", () => {
  it("chains rows in outline order, those already linked excepted", () => {
    const rows = content({ A: 1, B: 1, C: 1, D: 1 }, "C>B")
    // The rows are sorted into A, B, C, D. The pair B and C is skipped because C>B already joins
    // them the other way; linking B>C as well would make a loop.
    expect(linkTexts(taken(linkChain(rows, ["D", "B", "A", "C"])))).toEqual(["C>B FD", "A>B FD", "C>D FD"])
    // The same id twice counts as one row, too few for a chain.
    expect(linkChain(rows, ["A", "A"]).ok).toBe(false)
  })

  it("adds a pair once", () => {
    // The pair is already joined by an FD link with a lag, and the FF link offered doesn't replace
    // it.
    expect(taken(linkPair(chain, links("A>B FF")[0]!))).toBe(chain)
    expect(linkPair(chain, links("A>C")[0]!)).toMatchObject({ ok: true, selection: ["C"] })
    expect(linkPair(chain, links("A>A")[0]!).ok).toBe(false)
  })

  it("removes every link of one row, or those among several", () => {
    // B is an end of both links, so both go.
    expect(linkTexts(taken(unlinkTasks(chain, ["B"])))).toEqual([])
    // With two rows chosen, B>C stays because C isn't among them.
    expect(linkTexts(taken(unlinkTasks(chain, ["A", "B"])))).toEqual(["B>C DD"])
  })
})

describe("copies", () => {
  // x carries a date and some progress, to show what a copy changes; z>N leaves S, to show which
  // links a copy drops.
  const summary = content(
    {
      S: 1,
      x: { parentId: "S", contrainte: "DOIT_COMMENCER_LE", contrainteLe: "2025-03-03", avancement: 50 },
      y: { parentId: "S" },
      z: { parentId: "S" },
      N: 1,
      M: 1,
    },
    "x>y",
    "z>N",
  )

  it("pastes rows with their links, nothing done yet", () => {
    const pasted = insertClip(summary, copyClip(summary, ["S"]), "N")
    expect(outline(pasted)).toEqual(["S", "  x", "  y", "  z", "N", "S", "  x", "  y", "  z", "M"])
    // There is no link from z’ to N: the copy takes only the links that lie wholly inside the
    // clip.
    expect(namedLinks(pasted, summary)).toEqual(["x>y FD", "z>N FD", "x’>y’ FD"])
    expect(
      taken(pasted)
        .taches.filter(({ nom }) => nom === "x")
        .map(({ avancement }) => avancement),
    ).toEqual([50, 0])
    expect(insertClip(summary, { taches: [], liens: [] }, null)).toEqual({
      ok: false,
      erreur: "Rien à coller.",
    })
  })

  it("adds another content after the last row, whatever the gaps between rows", () => {
    const gaps = content({ A: { rang: 2 }, B: { rang: 9 } })
    const file = content({ S2: 1, x2: { parentId: "S2" }, T2: 1 }, "x2>T2")
    const appended = appendContent(gaps, file)
    expect(outline(appended)).toEqual(["A", "B", "S2", "  x2", "T2"])
    // Unlike a pasted clip, appended rows keep their ids, so their links can be added unchanged.
    expect(appended).toMatchObject({ selection: ["S2", "T2"], contenu: { liens: file.liens } })
  })

  it("ties a shifted copy to its original where the sequence enters", () => {
    // The suffix added to the date makes the calls of `decaler` visible in the result.
    const copy = duplicateShifted(summary, "S", "S bis", 10, (date) => `${date}+10`)
    expect(outline(copy)).toEqual(["S", "  x", "  y", "  z", "S bis", "  x", "  y", "  z", "N", "M"])
    // The first two links are the originals. y gets no tie of its own, since x already drives it
    // inside the copy.
    expect(namedLinks(copy, summary).slice(2)).toEqual(["x’>y’ FD", "x>x’ DD+10", "z>z’ DD+10"])
    expect(
      taken(copy)
        .taches.map(({ contrainteLe }) => contrainteLe)
        .filter(Boolean),
    ).toEqual(["2025-03-03", "2025-03-03+10"])
  })

  it("repeats what a row holds under others, each copy after the one before", () => {
    const repeated = repeatUnder(summary, "S", ["N", "M"], 5, (date, copy) => `${date}#${copy}`)
    expect(outline(repeated).slice(4)).toEqual(["N", "  x", "  y", "  z", "M", "  x", "  y", "  z"])
    // In "x’>x’ DD+5" the first x’ is the copy under N and the second the copy under M: the copies
    // form a chain instead of all hanging on the original.
    expect(namedLinks(repeated, summary).slice(2)).toEqual([
      "x’>y’ FD",
      "x>x’ DD+5",
      "z>z’ DD+5",
      "x’>y’ FD",
      "x’>x’ DD+5",
      "z’>z’ DD+5",
    ])
    // The last date reads "#2" and not "#1#2": each shift starts from the original date.
    expect(
      taken(repeated)
        .taches.map(({ contrainteLe }) => contrainteLe)
        .filter(Boolean),
    ).toEqual(["2025-03-03", "2025-03-03#1", "2025-03-03#2"])
  })

  // In the third case M is valid and comes first, yet the missing row refuses the whole edit.
  it.each([
    ["N", ["M"], "Cette ligne ne contient aucune tâche à répéter."],
    ["S", ["M", "S"], "Une ligne ne se répète pas sous elle-même."],
    ["S", ["M", "?"], "Une ligne visée n’existe pas."],
  ])("refuses to repeat %s under %s", (source, targets, erreur) => {
    expect(repeatUnder(summary, source, targets, 0, String)).toEqual({ ok: false, erreur })
  })
})
