/*
 * Checks how a window's unsaved planning changes are merged into a planning that was saved
 * elsewhere in the meantime. Small edit builders are replayed from one shared `base` to give a
 * `mine` and a `saved` side, and `merge` turns the outcome into short outline, link and conflict
 * texts that the tables compare. The example-based cases fix who wins for tasks, links and
 * combinations that can't coexist. Generated contents then check that the result computes and the
 * inputs stay untouched, and a last case covers what the editor holds once a merge is applied.
 */
import * as fc from "fast-check"
import { describe, expect, it } from "vitest"
import { linkPair } from "../edits/linkEdits.ts"
import { indentTasks, moveTask } from "../edits/outlineEdits.ts"
import { deleteTasks, insertTask, patchTask } from "../edits/rowEdits.ts"
import type { PlanningContent, PlanningEditResult, PlanningPayload } from "../planning.ts"
import { contentFault } from "../schedule/linkNetwork.ts"
import { outlineList } from "../schedule/outline.ts"
import { validContent } from "../testing/anyContent.ts"
import { links, linkTexts, outlineTexts, tasks } from "../testing/contents.ts"
import { describeMergeConflict } from "./mergeConflicts.ts"
import { adoptMerge, mergePlanningContents } from "./planningMerge.ts"

const base: PlanningContent = {
  taches: tasks({ A: 5, B: 5, C: 5, S: 1, x: { parentId: "S" } }),
  liens: links("A>B", "B>C FD+2"),
}

type Edit = (content: PlanningContent) => PlanningEditResult
/**
 * Edits apply in order, each to the previous result, always starting from `base`. A refused edit
 * throws, so a scenario can't pass on a side that was never really changed.
 */
const after = (...edits: Edit[]) =>
  edits.reduce((content, edit) => {
    const result = edit(content)
    if (!result.ok) throw new Error(result.erreur)
    return result.contenu
  }, base)
const patch =
  (id: string, fields: Parameters<typeof patchTask>[2]): Edit =>
  (content) =>
    patchTask(content, id, fields)
const remove =
  (id: string): Edit =>
  (content) =>
    deleteTasks(content, [id])
/**
 * Names go in backwards because each row lands directly after the same `after` row: for a1, a2, a3
 * after A, a3 goes first and a1 last, which leaves A, a1, a2, a3.
 */
const insert =
  (after: string, ...names: string[]): Edit =>
  (content) =>
    names.toReversed().reduce((result, nom) => insertTask(result.contenu, after, { id: nom, nom }), {
      ok: true,
      contenu: content,
    })
const move =
  (id: string, step: -1 | 1): Edit =>
  (content) =>
    moveTask(content, id, step)
/**
 * Replaces the whole link list, so a base link left out of `texts` counts as removed. It skips the
 * checks of the normal link edits, which lets a case below build a saved planning that loops.
 */
const relink =
  (...texts: string[]): Edit =>
  (content) => ({ ok: true, contenu: { ...content, liens: links(...texts) } })

/**
 * Both sides grow from the same `base`, as when two windows opened the same planning. Conflicts
 * are compared as the sentences a user reads.
 */
function merge(mine: Edit[], saved: Edit[]) {
  const { contenu, repris, conflits } = mergePlanningContents(base, after(...mine), after(...saved))
  return {
    outline: outlineTexts(outlineList(contenu)),
    liens: linkTexts(contenu),
    repris,
    conflits: conflits.map(describeMergeConflict),
    contenu,
  }
}

describe("tasks", () => {
  it("takes the fields changed here only, and keeps the saved ones", () => {
    // Three changes are carried over: duration, name and note of A. The duration of B became 6 on
    // both sides, so it is neither counted nor a conflict. Its progress differs on both sides, so
    // the saved 20 % stays. The lot set elsewhere on A survives beside the changes made here.
    const merged = merge(
      [patch("A", { duree: 8, nom: "A2", note: "ici" }), patch("B", { avancement: 50, duree: 6 })],
      [patch("A", { lotId: "3" }), patch("B", { avancement: 20, duree: 6 })],
    )
    expect(merged.contenu.taches[0]).toMatchObject({ duree: 8, nom: "A2", note: "ici", lotId: "3" })
    expect(merged.repris).toBe(3)
    expect(merged.conflits).toEqual(["« B », avancement : le vôtre 50 %, l’enregistré 20 % (gardé)."])
  })

  // Each row gives the edits made here, those saved elsewhere, then the expected outline, count of
  // changes carried over and conflicts. The saved side wins a real clash, and a conflict tells the
  // user what was lost. Ranks count from 0: in the last row, moving A down puts B at 0 here, while
  // the saved order still has it at 1.
  it.each<[string, Edit[], Edit[], string[], number, string[]]>([
    ["deleted here", [remove("C")], [], ["A", "B", "S", "  x"], 2, []],
    [
      "deleted here, renamed elsewhere",
      [remove("C")],
      [patch("C", { nom: "C2" })],
      ["A", "B", "C2", "S", "  x"],
      0,
      ["« C2 » : retirée ici, modifiée ailleurs — elle reste."],
    ],
    [
      "renamed here, deleted elsewhere",
      [patch("C", { nom: "C2" })],
      [remove("C")],
      ["A", "B", "S", "  x"],
      0,
      [
        "« C2 » : modifiée ici, supprimée ailleurs — elle n’est pas restaurée, vos modifications sont perdues.",
      ],
    ],
    [
      "deleted here, pushed down elsewhere",
      [remove("C")],
      [insert("A", "new")],
      ["A", "new", "B", "S", "  x"],
      2,
      [],
    ],
    [
      "added here to a summary deleted elsewhere",
      [insert("x", "new")],
      [remove("S")],
      ["A", "B", "C", "new"],
      1,
      ["« new » : sa récapitulative « S » n’existe plus — elle remonte au premier niveau."],
    ],
    [
      "moved here and elsewhere",
      [patch("C", { parentId: "S" })],
      [patch("C", { parentId: "B" }), relink("A>B")],
      ["A", "B", "  C", "S", "  x"],
      0,
      ["« C » : déplacée ici, mais elle garde la place enregistrée."],
    ],
    [
      "several rows added on both sides",
      [insert("A", "a1", "a2", "a3")],
      [insert("B", "b1", "b2")],
      ["A", "a1", "a2", "a3", "B", "b1", "b2", "C", "S", "  x"],
      8,
      [],
    ],
    [
      "moved up here, beside rows added elsewhere",
      [move("C", -1)],
      [insert("B", "b1")],
      ["A", "C", "B", "b1", "S", "  x"],
      1,
      [],
    ],
    [
      "rows in another order here and elsewhere",
      [move("A", 1)],
      [move("C", 1)],
      ["A", "B", "S", "  x", "C"],
      0,
      ["« B », rang : le vôtre 0, l’enregistré 1 (gardé)."],
    ],
  ])("%s", (_, mine, saved, outline, repris, conflits) => {
    const merged = merge(mine, saved)
    expect([merged.outline, merged.repris, merged.conflits]).toEqual([outline, repris, conflits])
  })

  it("keeps the links of a task that stays after all", () => {
    // C stays because it was renamed elsewhere, so its link from B must stay too. Treating that
    // link as removed here would leave C in the planning without its predecessor.
    expect(merge([remove("C")], [patch("C", { nom: "C2" })]).liens).toEqual(["A>B FD", "B>C FD+2"])
  })

  it("keeps what was typed in a task that was saved without this window knowing", () => {
    // The task is missing from `base` but present on both sides, as when a save went through and
    // its answer was lost. There is no common value to compare with: the note, filled in here
    // alone, is taken, while the two different names become a conflict that the saved one wins.
    const added = after((content) => insertTask(content, "C", { id: "new", nom: "new" }))
    const typed = patchTask(added, "new", { note: "suite", nom: "Béton" }) as { contenu: PlanningContent }
    const { contenu, conflits } = mergePlanningContents(base, typed.contenu, added)
    expect(contenu.taches.at(-1)).toMatchObject({ nom: "new", note: "suite" })
    expect(conflits.map(describeMergeConflict)).toEqual([
      "« new », nom : le vôtre Béton, l’enregistré new (gardé).",
    ])
  })
})

describe("links", () => {
  // The first row counts 3: A>B changes type, A>C is added and B>C is removed. In the others the
  // saved link, or its removal, prevails and nothing is carried over.
  it.each<[string, Edit, Edit, string[], number, string[]]>([
    [
      "added, changed and removed here",
      relink("A>B DD", "A>C"),
      relink("A>B", "B>C FD+2"),
      ["A>B DD", "A>C FD"],
      3,
      [],
    ],
    [
      "removed here, changed elsewhere",
      relink("A>B"),
      relink("A>B", "B>C DD-30%"),
      ["A>B FD", "B>C DD-30%"],
      0,
      ["Lien B → C : retiré ici, modifié ailleurs (DD -30 %) — il reste."],
    ],
    [
      "changed here and elsewhere",
      relink("A>B", "B>C FD+1"),
      relink("A>B", "B>C FD-2"),
      ["A>B FD", "B>C FD-2"],
      0,
      ["Lien B → C : le vôtre FD +1 j, l’enregistré FD -2 j (gardé)."],
    ],
    [
      "added here to a task deleted elsewhere",
      relink("A>B", "B>C FD+2", "A>C"),
      remove("C"),
      ["A>B FD"],
      0,
      ["Lien A → C (FD) : modifié ici, mais il ou l’une de ses tâches a été supprimé ailleurs — abandonné."],
    ],
  ])("%s", (_, mine, saved, liens, repris, conflits) => {
    const merged = merge([mine], [saved])
    expect([merged.liens, merged.repris, merged.conflits]).toEqual([liens, repris, conflits])
  })
})

describe("changes that don't go together", () => {
  it("gives up a task put under another that was linked to it elsewhere, and keeps the rest", () => {
    // Indenting S puts it under C, while the other side made C a predecessor of S; a task can't
    // follow the one that contains it. Moves and links can be refused one by one, so the move goes
    // and the new name of A is still carried over, hence 1.
    const merged = merge(
      [patch("A", { nom: "A2" }), (content) => indentTasks(content, ["S"])],
      [(content) => linkPair(content, links("C>S")[0]!)],
    )
    expect(merged.outline).toEqual(["A2", "B", "C", "S", "  x"])
    expect(merged.repris).toBe(1)
    expect(merged.conflits).toEqual(["« S » : déplacée ici, mais elle garde la place enregistrée."])
  })

  it("keeps a row added under a task that can hold none any more", () => {
    // Holding a row would make B a summary, and a summary precedes others by its finish. The saved
    // start-to-start link from B rules that out, so the new row moves to the top level instead of
    // being lost.
    const merged = merge(
      [insert("B", "new"), patch("new", { parentId: "B" }), relink("A>B", "B>C FD+2")],
      [relink("A>B", "B>C DD")],
    )
    expect(merged.outline).toEqual(["A", "B", "C", "S", "  x", "new"])
    expect(merged.conflits).toEqual(["« new » : « B » ne peut plus la contenir — elle va au premier niveau."])
  })

  it("gives up the link that closes a loop with one made elsewhere", () => {
    // Neither link loops alone. Together they do through the summary: S waits for its child x, x
    // for C, C for B, B for A, and A for S. The link added here is the one given up.
    const merged = merge([relink("A>B", "B>C FD+2", "C>x")], [relink("A>B", "B>C FD+2", "S>A")])
    expect(merged.liens).toEqual(["A>B FD", "B>C FD+2", "S>A FD"])
    expect(merged.conflits).toEqual([
      "Lien C → x (FD) : la version enregistrée ne le permet plus — abandonné.",
    ])
  })

  it("takes the saved planning as it is when it doesn't compute", () => {
    // The saved links already loop, so refusing all moves and links made here can't help. The
    // merge then returns the saved content untouched: even the harmless new name of A is dropped,
    // with a single conflict for the whole planning.
    const merged = merge([patch("A", { nom: "A2" })], [relink("A>B", "B>A")])
    expect([merged.outline[0], merged.repris]).toEqual(["A", 0])
    expect(merged.conflits).toHaveLength(1)
  })
})

describe("what always holds", () => {
  it("computes, whatever two windows did", async () => {
    await fc.assert(
      fc.property(validContent, validContent, validContent, (common, mine, saved) => {
        const before = structuredClone([common, mine, saved])
        expect(contentFault(mergePlanningContents(common, mine, saved).contenu)).toBeNull()
        expect([common, mine, saved]).toEqual(before)
      }),
      { numRuns: 300 },
    )
  })

  it("gives each window's content back when the other did nothing", async () => {
    await fc.assert(
      fc.property(validContent, validContent, (common, changed) => {
        expect(mergePlanningContents(common, common, changed)).toEqual({
          contenu: changed,
          repris: 0,
          conflits: [],
        })
        const { contenu, conflits } = mergePlanningContents(common, changed, common)
        expect(outlineList(contenu)).toEqual(outlineList(changed))
        expect(linkTexts(contenu).sort()).toEqual(linkTexts(changed).sort())
        expect(conflits).toEqual([])
      }),
    )
  })
})

// The saved side renames A, so it can be told apart from `base`, which stands for the merged
// content. With one change carried over the editor shows the merge; with none it shows the saved
// content, whatever `contenu` holds.
it("puts the whole header that was just read in force", () => {
  const saved = after(patch("A", { nom: "A2" }))
  const planning = { nom: "Autre nom", debutLe: "2025-04-01", chomes: [], version: 8 }
  const fresh = { ...saved, planning } as unknown as PlanningPayload
  const adopted = adoptMerge(fresh, { contenu: base, repris: 1, conflits: [] })
  expect(adopted).toEqual({ header: planning, enregistre: saved, present: base })
  expect(adoptMerge(fresh, { contenu: base, repris: 0, conflits: [] }).present).toEqual(saved)
})
