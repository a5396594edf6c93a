/*
 * Checks how pasted text becomes tasks, and how the tally of a paste is worded. Most cases go
 * through `paste`, which joins lines as a spreadsheet would and measures spans with a real
 * WorkingCalendar, so the expected durations depend on the weekdays of March 2025. Outline text is
 * also written and read back, to show that both directions agree.
 */
import { describe, expect, it } from "vitest"
import { parseDuration } from "../durations.ts"
import { outlineList } from "../schedule/outline.ts"
import { WorkingCalendar } from "../schedule/workingCalendar.ts"
import { outlineTexts, tasks } from "../testing/contents.ts"
import { outlineClipText, parsePastedDate, parsePastedPlanning } from "./pastedTable.ts"
import { pasteSummary } from "./pasteSummary.ts"

/**
 * The calendar starts on a Monday and lists no days off: 3 to 14 March makes 10 working days.
 */
const calendar = new WorkingCalendar({ debutLe: "2025-03-03", chomes: [] })
const paste = (...lines: string[]) => parsePastedPlanning(lines.join("\r\n"), parseDuration, calendar)

// "32/13/2025" has the shape of a date but names no real day; dots don't fit the shape at all.
it.each([
  ["2025-03-14", "2025-03-14"],
  ["ven. 14/03/25", "2025-03-14"],
  ["1/4/2025", "2025-04-01"],
  ["32/13/2025", null],
  ["14.03.2025", null],
])("the pasted date « %s » is %s", (text, date) => {
  expect(parsePastedDate(text)).toBe(date)
})

describe("a table with headings", () => {
  // Each row gives the cells after the name, then the expected duration, constraint date,
  // constraint and part of the tally. "3 sem" is 15 days while 17 to 28 March holds 10, hence the
  // contradiction. A blank duration takes the span of the dates, or 5 days when the finish comes
  // before the start.
  it.each<[string, number, string | null, string, object]>([
    ["10 j\t03/03/2025\t14/03/2025", 10, "2025-03-03", "DOIT_COMMENCER_LE", { finsAppliquees: 1 }],
    ["\t03/03/2025\t14/03/2025", 10, "2025-03-03", "DOIT_COMMENCER_LE", { finsAppliquees: 1 }],
    [
      "3 sem\tlun. 17/03/25\t28/03/25",
      15,
      "2025-03-17",
      "DOIT_COMMENCER_LE",
      { incoherences: ["x"], finsAppliquees: 0 },
    ],
    ["\t17/03/25\t10/03/25", 5, "2025-03-17", "DOIT_COMMENCER_LE", { finsNonAppliquees: ["x"] }],
    [
      "0 j\t17/03/25\t17/03/25",
      0,
      "2025-03-17",
      "DOIT_COMMENCER_LE",
      { incoherences: [], finsAppliquees: 1 },
    ],
    [
      "2 sem\t\t30/05/2025",
      10,
      "2025-05-30",
      "DOIT_FINIR_LE",
      { debutsLus: 0, finsLues: 1, finsAppliquees: 1 },
    ],
    ["4 j\t32/13/2025\tbientôt", 4, null, "DPTOT", { datesIllisibles: 2 }],
    ["", 5, null, "DPTOT", { datesIllisibles: 0 }],
  ])("« %s »", (cells, duree, contrainteLe, contrainte, bilan) => {
    const pasted = paste("Libellé\tDurée\tDébut\tFin", `x\t${cells}`)
    expect(pasted.taches).toMatchObject([{ nom: "x", duree, contrainteLe, contrainte }])
    expect(pasted.bilan).toMatchObject(bilan)
  })

  // "Nomenclature" begins like a heading but goes on with letters, so it is a task; after it, even
  // "Tâche" is one.
  it("takes a heading word after the first task for a task", () => {
    const names = paste("Nomenclature\t3", "Tâche\t2", "", "x").taches.map(({ nom }) => nom)
    expect(names).toEqual(["Nomenclature", "Tâche", "x"])
  })
})

it("reads a table without headings", () => {
  // 10 to 14 March holds 5 working days against the 3 given, so only the start is among the
  // requested dates.
  const { taches, bilan, dates } = paste("x\t3\t10/03/25\t14/03/25")
  expect(taches).toMatchObject([{ duree: 3, contrainteLe: "2025-03-10" }])
  expect(bilan.incoherences).toEqual(["x"])
  expect(dates).toEqual([{ id: taches[0]!.id, nom: "x", jour: "2025-03-10", borne: "debut" }])
})

it("reads the outline of tabs and double spaces, and writes it back", () => {
  // "deep" skips a level and still hangs under "a"; "b" returns to the level of "a", as one tab
  // equals two spaces.
  const pasted = paste("S", "  a", "\t\t\tdeep", "\tb", "    c d", "T")
  const expected = ["S", "  a", "    deep", "  b", "    c d", "T"]
  expect(outlineTexts(outlineList(pasted))).toEqual(expected)

  // T names a summary that isn't in the clip, so it is written at the top level.
  const clip = { taches: tasks({ S: 1, a: { parentId: "S" }, T: { parentId: "elsewhere" } }), liens: [] }
  const text = outlineClipText(clip, (id) => (id === "S" ? 5 : 0))
  expect(text).toBe("S\t5 j\n\ta\t0 j\nT\t0 j")
  // A written "0 j" must come back as 0 and not as the default duration.
  expect(paste(text).taches.map(({ duree }) => duree)).toEqual([5, 0, 0])
})

it("sums a paste up", () => {
  // "b" is in both lists, and the text must name it only among the contradictions.
  const bilan = {
    debutsLus: 3,
    finsLues: 4,
    debutsAppliques: 3,
    finsAppliquees: 1,
    datesIllisibles: 1,
    incoherences: ["a", "b"],
    finsNonAppliquees: ["b", "c"],
  }
  expect(pasteSummary(6, bilan, ["Et ceci."])).toBe(
    "6 lignes collées depuis le presse-papiers. Dates lues : 3 débuts, 4 fins ; appliquées : 3 débuts, 1 fin. " +
      "Début, durée et fin se contredisent pour « a », « b » : début et durée appliqués, fin non appliquée — corrigez la ligne si la fin fait foi. " +
      "Fin non appliquée (antérieure au début ou non comparable) pour « c ». " +
      "1 date illisible ignorée (jj/mm/aaaa ou aaaa-mm-jj attendu). Et ceci.",
  )
  expect(pasteSummary(1, paste("x").bilan)).toBe("1 ligne collée depuis le presse-papiers.")
})
