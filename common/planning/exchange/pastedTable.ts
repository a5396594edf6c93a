/*
 * Converts between tabulated text and planning rows. When reading, a line is either the headings,
 * which set the columns, or a task: readRow picks out its duration and dates, timeRow settles
 * which of them hold, and the indent finds its summary among the rows still open. Along the way
 * the tally counts what was read and applied, and `dates` keeps the days asked for. No links come
 * from text.
 */
import { isIsoDate } from "../../calendar/isoDate.ts"
import { formatDuration } from "../durations.ts"
import { realDate } from "../dateTexts.ts"
import { LONGEST_NAME, newTask, type PlanningContent, type PlanningTask, type TaskLink } from "../planning.ts"
import type { RequestedDate } from "../requestedDates.ts"

/**
 * What was read is counted apart from what was applied, so that a summary can show the difference.
 */
export interface PasteTally {
  debutsLus: number
  finsLues: number
  debutsAppliques: number
  finsAppliquees: number
  datesIllisibles: number
  /** Rows whose start, duration and finish disagree. */
  incoherences: string[]
  /** Rows whose finish doesn't follow their start. */
  finsNonAppliquees: string[]
}

export interface PastedPlanning {
  taches: PlanningTask[]
  liens: TaskLink[]
  bilan: PasteTally
  dates: RequestedDate[]
}

/** The rows of a clip as tabulated text: name and duration, indented by one tab per level. */
export function outlineClipText(clip: PlanningContent, durationOf: (id: string) => number): string {
  // A summary must come before its rows in the clip. A parent not met yet, or null, counts as -1,
  // which puts the row at depth 0.
  const depths = new Map<string | null, number>()
  return clip.taches
    .map(({ id, parentId, nom }) => {
      const depth = (depths.get(parentId) ?? -1) + 1
      depths.set(id, depth)
      return `${"\t".repeat(depth)}${nom}\t${formatDuration(durationOf(id))}`
    })
    .join("\n")
}

/** "2025-03-14", "14/03/25" or "ven. 14/03/2025". */
export function parsePastedDate(cell: string): string | null {
  const text = cell.trim()
  if (isIsoDate(text)) return text
  // The weekday may be any 3 or 4 letters and isn't checked against the date; realDate has the
  // last word on the day itself.
  const parts = /^(?:[a-zé]{3,4}\.?\s+)?(\d{1,2})\/(\d{1,2})\/(\d{4}|\d{2})$/i.exec(text)
  return parts && realDate(parts[1]!, parts[2]!, parts[3]!)
}

const DEFAULT_DURATION = 5
/**
 * The lookahead refuses "Nomenclature". A `\b` would fail after the last letter of "libellé",
 * since JavaScript doesn't count é as a word character.
 */
const HEADER = /^(?:nom|tache|tâche|libelle|libellé)(?![A-Za-z0-9_])/i

/**
 * Indexes into the cells of a line; -1 stands for a heading that wasn't found, and 0 is the name.
 */
interface Columns {
  duree: number
  debut: number
  fin: number
}

/** Reads rows copied from a spreadsheet or another planning: outline, durations and dates, with or without headings. */
export function parsePastedPlanning(
  text: string,
  parseDuration: (text: string) => number | null,
  calendar: { ouvresEntre?: (from: string, to: string) => number } = {},
): PastedPlanning {
  const taches: PlanningTask[] = []
  const dates: RequestedDate[] = []
  const bilan: PasteTally = {
    debutsLus: 0,
    finsLues: 0,
    debutsAppliques: 0,
    finsAppliquees: 0,
    datesIllisibles: 0,
    incoherences: [],
    finsNonAppliquees: [],
  }
  // The chain of summaries above the current row, with depths that strictly increase.
  const open: { id: string; depth: number }[] = []
  let columns: Columns | null = null

  for (const line of text.replaceAll("\r", "").split("\n")) {
    if (!line.trim()) continue
    // Trimming first drops the indent, so that cell 0 is the name. It also drops empty cells at
    // the end, so later cells may be missing.
    const cells = line
      .trim()
      .split("\t")
      .map((cell) => cell.trim())
    // Headings count only before the first task; later, the same word is a task's name.
    if (taches.length === 0 && HEADER.test(cells[0]!)) {
      columns = readColumns(cells)
      continue
    }

    const row = readRow(cells, columns, parseDuration)
    const timing = timeRow(row, calendar.ouvresEntre)
    // Counts one level per tab or pair of spaces; a single space left over adds none.
    const depth = /^(?:\t| {2})*/.exec(line)![0].replaceAll("  ", "\t").length
    // Closes rows as deep or deeper, which leaves the nearest shallower one as parent. With depths
    // 0, 1, 3, 1, the third row goes under the second, and the fourth closes both to go under the
    // first.
    while (open.length > 0 && open.at(-1)!.depth >= depth) open.pop()
    // `rang` runs through the whole paste instead of restarting in each summary; it still grows
    // among siblings, which is enough to order them.
    const tache = newTask({
      nom: cells[0]!.slice(0, LONGEST_NAME),
      duree: timing.duree,
      parentId: open.at(-1)?.id ?? null,
      rang: taches.length,
      contrainte: timing.contrainte,
      contrainteLe: timing.contrainteLe,
    })
    taches.push(tache)
    open.push({ id: tache.id, depth })

    const { id, nom } = tache
    bilan.datesIllisibles += row.illisibles
    // A start that was read is always applied, as timeRow lets it win over the finish.
    if (row.debut) {
      bilan.debutsLus++
      bilan.debutsAppliques++
      dates.push({ id, nom, jour: row.debut, borne: "debut" })
    }
    if (row.fin) bilan.finsLues++
    if (row.fin && timing.fin === "appliquee") {
      bilan.finsAppliquees++
      dates.push({ id, nom, jour: row.fin, borne: "fin" })
    }
    if (timing.fin === "contredite") bilan.incoherences.push(nom)
    if (timing.fin === "impossible") bilan.finsNonAppliquees.push(nom)
  }
  return { taches, liens: [], bilan, dates }
}

function readColumns(cells: readonly string[]): Columns {
  // Headings match by their beginning, so "Durée (j)" is found too. The name column is skipped.
  const column = (heading: RegExp) => cells.findIndex((cell, index) => index > 0 && heading.test(cell))
  return {
    duree: column(/^(?:durée|duree)/i),
    debut: column(/^(?:début|debut|start|commence)/i),
    fin: column(/^(?:fin|end|achèvement|achevement)/i),
  }
}

interface PastedRow {
  duree: number | null
  debut: string | null
  fin: string | null
  illisibles: number
}

function readRow(
  cells: readonly string[],
  columns: Columns | null,
  parseDuration: (text: string) => number | null,
): PastedRow {
  const others = cells.slice(1)
  // Shifted by one from `cells`, since the name is left out: column 3 is `found[2]`.
  const found = others.map(parsePastedDate)
  // The first cell that isn't a date and reads as a duration; a duration of 0 counts as found and
  // ends the search.
  const firstDuration = () =>
    others
      .filter((_, index) => !found[index])
      .reduce<number | null>((days, cell) => days ?? parseDuration(cell), null)
  if (!columns) {
    const [debut = null, fin = null] = found.filter((date) => date !== null)
    // Without headings, nothing tells a bad date from other text, so none is counted as
    // unreadable.
    return { duree: firstDuration(), debut, fin, illisibles: 0 }
  }
  const dateIn = (column: number) => (column > 0 ? (found[column - 1] ?? null) : null)
  // An empty cell isn't unreadable, just blank.
  const isUnreadable = (column: number) => column > 0 && Boolean(cells[column]) && dateIn(column) === null
  return {
    duree: columns.duree > 0 ? parseDuration(cells[columns.duree] ?? "") : firstDuration(),
    debut: dateIn(columns.debut),
    fin: dateIn(columns.fin),
    illisibles: [columns.debut, columns.fin].filter(isUnreadable).length,
  }
}

interface RowTiming {
  duree: number
  contrainte: PlanningTask["contrainte"]
  contrainteLe: string | null
  /**
   * Only "appliquee" lets the finish into the requested dates; the last two name the row in the
   * tally.
   */
  fin: "absente" | "appliquee" | "contredite" | "impossible"
}

/** The start and the duration win over the finish. */
function timeRow(
  { duree, debut, fin }: PastedRow,
  ouvresEntre: ((from: string, to: string) => number) | undefined,
): RowTiming {
  const days = duree ?? DEFAULT_DURATION
  if (!debut) {
    return fin
      ? { duree: days, contrainte: "DOIT_FINIR_LE", contrainteLe: fin, fin: "appliquee" }
      : { duree: days, contrainte: "DPTOT", contrainteLe: null, fin: "absente" }
  }
  const starting = { duree: days, contrainte: "DOIT_COMMENCER_LE", contrainteLe: debut } as const
  if (!fin) return { ...starting, fin: "absente" }
  // Without a calendar the span is 0, so a finish given next to a start is never applied.
  const span = ouvresEntre?.(debut, fin) ?? 0
  if (span <= 0) return { ...starting, fin: "impossible" }
  // Without a duration, the dates give it: 3 to 14 March makes 10 days.
  if (duree === null) return { ...starting, duree: span, fin: "appliquee" }
  // A milestone starts and ends on the same day.
  const agrees = duree === span || (duree === 0 && debut === fin)
  return { ...starting, fin: agrees ? "appliquee" : "contredite" }
}
