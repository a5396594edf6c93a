/*
 * Turns the parsed tree of a Microsoft Project XML document into planning content, with French
 * sentences for what was not carried over. The rows are read first, because tasks, links and the
 * cost warning all rest on their UIDs, parents and order. Each UID is then mapped to a new task
 * id, and tasks and links are built through that map. separateLinks needs the finished tasks to
 * tell the links that are kept from those reported as impossible. A missing or unreadable number
 * falls back to a default, while a root element other than Project throws.
 */
import { isBarColour } from "../barPalette.ts"
import { LONGEST_DURATION } from "../durations.ts"
import {
  type ConstraintType,
  type LinkType,
  LONGEST_NAME,
  newTask,
  type NonWorkingPeriod,
  type PlanningContent,
  type PlanningTask,
  type TaskLink,
} from "../planning.ts"
import { separateLinks } from "../schedule/computableLinks.ts"
import { drivesAStart, precedesByItsFinish } from "../schedule/linkNetwork.ts"
import { counted, plural } from "../wording.ts"
import { isPercentFormat, projectDurationHours, workingDaysOf } from "./projectDurations.ts"
import { type LotAssignments, readLotAssignments } from "./projectResources.ts"
import {
  BUILDING_FIELD,
  COLOUR_FIELD,
  CONSTRAINT_CODES,
  FORMAT_DAYS,
  LINK_CODES,
  MINUTES_PER_DAY,
  type ProjectDirectory,
} from "./projectXmlCodes.ts"
import { dateOf, readProjectCalendar } from "./readProjectCalendar.ts"
import type { XmlFields } from "./xmlFields.ts"

/**
 * Task ids in `contenu` are new ones from `newTaskId`; nothing in it refers to the file's UIDs.
 */
export interface ProjectXmlImport {
  nom: string
  /**
   * Null when StartDate is missing or doesn't begin with an ISO date.
   */
  debutLe: string | null
  chomes: NonWorkingPeriod[]
  contenu: PlanningContent
  /** What was left aside, in sentences. */
  avertissements: string[]
}

const LONGEST_NOTE = 4000
const NAMES_SHOWN = 6

/** Reads the root of a Microsoft Project XML document (`readXml`); what the planning has no room for is left aside. */
export function readProjectXml(
  project: XmlFields,
  newTaskId: () => string,
  directory: ProjectDirectory,
): ProjectXmlImport {
  if (project.nom !== "Project") {
    throw new Error(
      "Ce fichier n’est pas un planning Project au format XML (« Enregistrer sous › XML » dans Project).",
    )
  }
  // Missing, unreadable, zero and negative values all give 480, so the length of a day stays
  // positive; 420 stays 420.
  const ownMinutes = wholeNumber(project.one("MinutesPerDay"), MINUTES_PER_DAY)
  const minutesPerDay = ownMinutes > 0 ? ownMinutes : MINUTES_PER_DAY
  const calendar = readProjectCalendar(project)
  const rows = readRows(project)
  const resources = readLotAssignments(project, directory.lots)

  // Filled for all rows before any task is built. The UIDs are unique after readRows, so each row
  // has its own id and no entry overwrites another.
  const idOf = new Map(rows.map(({ uid }) => [uid, newTaskId()]))
  const unknownBuildings = new Set<string>()
  const taches = rows.map((row): PlanningTask => {
    const building = customField(row.fields, BUILDING_FIELD.FieldID)
    const lieuId = directory.lieux.find(({ nom }) => sameText(nom, building))?.id ?? null
    if (building && !lieuId) unknownBuildings.add(building)
    // These keys come after the spread so that they replace what newTask set. Both lookups succeed
    // because a parent is itself a kept row.
    return {
      ...readTask(row, minutesPerDay),
      id: idOf.get(row.uid)!,
      parentId: row.parent === null ? null : idOf.get(row.parent)!,
      lotId: resources.lotDe.get(row.uid) ?? null,
      lieuId,
    }
  })
  const links = readLinks(rows, idOf, minutesPerDay)
  // Only `gardes` enters the content; `ecartes` serves the warning, where `nameOf` turns ids back
  // into names.
  const { gardes, ecartes } = separateLinks(taches, links.liens)
  const nameOf = new Map(taches.map(({ id, nom }) => [id, nom]))

  return {
    nom: project.one("Title").texte || project.one("Name").texte || "Planning importé",
    debutLe: dateOf(project.one("StartDate")),
    chomes: calendar.chomes,
    contenu: { taches, liens: gardes },
    avertissements: [
      ...resourceWarnings(resources, rows),
      ...warning(
        unknownBuildings.size,
        "Lieux inconnus du projet, non repris",
        [...unknownBuildings].slice(0, NAMES_SHOWN),
      ),
      ...summaryLinkWarnings(links.ramenes),
      ...warning(
        ecartes.length,
        `${counted(ecartes.length, "lien")} ${plural(ecartes.length, "impossible")} entre ces tâches, non repris`,
        ecartes.map((lien) => `${nameOf.get(lien.predecesseurId)} → ${nameOf.get(lien.successeurId)}`),
      ),
      ...warning(calendar.nonRepris.length, "Jours chômés répétés, non repris", calendar.nonRepris),
    ],
  }
}

interface ProjectRow {
  /**
   * The file's UID, or "#" and the position in the file when it is empty or already taken.
   */
  uid: string
  /** UID of the summary. */
  parent: string | null
  /**
   * Place among the rows with the same parent, from 0.
   */
  rang: number
  /**
   * True when the file says so, or as soon as a row is found below this one.
   */
  recapitulative: boolean
  fields: XmlFields
}

/** The file's tasks in order; their levels make the outline. */
function readRows(project: XmlFields): ProjectRow[] {
  const rows = new Map<string, ProjectRow>()
  // Stack of the rows that can still receive children, with levels rising from bottom to top.
  const open: { uid: string; level: number }[] = []
  const children = new Map<string | null, number>()
  for (const [index, fields] of project.one("Tasks").all("Task").entries()) {
    const given = fields.one("UID").texte
    // When the third Task repeats UID 5, it becomes "#3", and links that name 5 go to the earlier
    // row.
    const uid = given === "" || rows.has(given) ? `#${index + 1}` : given
    const level = wholeNumber(fields.one("OutlineLevel"), 1)
    // UID 0 and level 0 are the project's own summary. Skipped rows never reach the stack, so the
    // rows of level 1 below it become top-level tasks.
    if (uid === "0" || level === 0 || fields.one("IsNull").estVrai) continue
    // With levels 1, 2, 3, 2, the last row closes 3 and the first 2 and falls under 1. A jump from
    // 1 to 3 still finds 1 as parent.
    while (open.length > 0 && open.at(-1)!.level >= level) open.pop()
    const parent = open.at(-1)?.uid ?? null
    const rang = children.get(parent) ?? 0
    children.set(parent, rang + 1)
    if (parent !== null) rows.get(parent)!.recapitulative = true
    rows.set(uid, { uid, parent, rang, recapitulative: fields.one("Summary").estVrai, fields })
    open.push({ uid, level })
  }
  return [...rows.values()]
}

/**
 * Leaves id, parent, lot and building to the caller.
 */
function readTask({ uid, rang, fields }: ProjectRow, minutesPerDay: number): PlanningTask {
  const minutes = projectDurationHours(fields.one("Duration").texte) * 60
  const days = workingDaysOf(minutes, wholeNumber(fields.one("DurationFormat"), FORMAT_DAYS), minutesPerDay)
  const contrainteLe = dateOf(fields.one("ConstraintDate"))
  // A constraint needs a readable date. Without one, or with a code absent from the table such as
  // 1, it becomes DPTOT and any date is dropped below.
  const contrainte = contrainteLe
    ? byCode<ConstraintType>(CONSTRAINT_CODES, wholeNumber(fields.one("ConstraintType"), 0), "DPTOT")
    : "DPTOT"
  const colour = customField(fields, COLOUR_FIELD.FieldID)
  // A milestone has duration 0 whatever its Duration says, and progress is held between 0 and 100.
  return newTask({
    nom: (fields.one("Name").texte || `Tâche ${uid}`).slice(0, LONGEST_NAME),
    rang,
    duree: fields.one("Milestone").estVrai ? 0 : Math.min(days, LONGEST_DURATION),
    contrainte,
    contrainteLe: contrainte === "DPTOT" ? null : contrainteLe,
    avancement: Math.min(100, Math.max(0, wholeNumber(fields.one("PercentComplete"), 0))),
    debutReelLe: dateOf(fields.one("ActualStart")),
    finReelleLe: dateOf(fields.one("ActualFinish")),
    echeanceLe: dateOf(fields.one("Deadline")),
    couleur: isBarColour(colour) ? colour.toLowerCase() : null,
    note: fields.one("Notes").texte.slice(0, LONGEST_NOTE) || null,
  })
}

/** The first link of each pair; `ramenes` counts those of a summary that became finish to start. */
function readLinks(
  rows: readonly ProjectRow[],
  idOf: ReadonlyMap<string, string>,
  minutesPerDay: number,
): { liens: TaskLink[]; ramenes: number } {
  const summaries = new Set(rows.filter((row) => row.recapitulative).map((row) => row.uid))
  const liens: TaskLink[] = []
  let ramenes = 0
  for (const { uid, fields } of rows) {
    // Starting with the task's own UID rules out a link to itself; adding each predecessor keeps
    // only the first link of a pair.
    const linked = new Set([uid])
    for (const link of fields.all("PredecessorLink")) {
      const predecessor = link.one("PredecessorUID").texte
      if (!idOf.has(predecessor) || linked.has(predecessor)) continue
      linked.add(predecessor)

      const type = byCode<LinkType>(LINK_CODES, wholeNumber(link.one("Type"), LINK_CODES.FD), "FD")
      // A summary may precede only by its finish and follow only by its start. A start-to-start
      // link (DD) from a summary therefore becomes FD, with its lag unchanged.
      const isRefused =
        (summaries.has(predecessor) && !precedesByItsFinish(type)) ||
        (summaries.has(uid) && !drivesAStart(type))
      if (isRefused) ramenes++
      liens.push({
        predecesseurId: idOf.get(predecessor)!,
        successeurId: idOf.get(uid)!,
        type: isRefused ? "FD" : type,
        ...readLag(link, minutesPerDay),
      })
    }
  }
  return { liens, ramenes }
}

/** The file counts tenths: of a minute, or of a percent. */
function readLag(link: XmlFields, minutesPerDay: number): Pick<TaskLink, "decalage" | "decalagePct"> {
  // A LinkLag of 4800 is 480 minutes, or 250 is 25 percent when the format is one of percent.
  // There, `|| 0` turns the -0 that rounding -0.4 gives into 0.
  const lag = wholeNumber(link.one("LinkLag"), 0) / 10
  const format = wholeNumber(link.one("LagFormat"), FORMAT_DAYS)
  return isPercentFormat(format)
    ? { decalage: 0, decalagePct: Math.round(lag) || 0 }
    : { decalage: workingDaysOf(lag, format, minutesPerDay), decalagePct: null }
}

function wholeNumber({ texte }: XmlFields, missing: number): number {
  const value = texte === "" ? missing : Math.round(Number(texte))
  // Text such as "abc" gives NaN and ends up as `missing`; "2.6" gives 3.
  return Number.isFinite(value) ? value : missing
}

function byCode<Value extends string>(
  codes: Readonly<Record<Value, number>>,
  code: number,
  unknown: Value,
): Value {
  return (Object.keys(codes) as Value[]).find((value) => codes[value] === code) ?? unknown
}

/**
 * An empty string stands for an absent field, so callers can test it directly.
 */
function customField(fields: XmlFields, id: string): string {
  const field = fields.all("ExtendedAttribute").find((attribute) => attribute.one("FieldID").texte === id)
  return field?.one("Value").texte ?? ""
}

function sameText(a: string, b: string): boolean {
  return a.trim().toLowerCase() === b.trim().toLowerCase()
}

/**
 * `count` decides whether there is a sentence at all; seven names show six and "…".
 */
function warning(count: number, subject: string, names: readonly string[]): string[] {
  if (count === 0) return []
  return [`${subject} : ${names.slice(0, NAMES_SHOWN).join(", ")}${names.length > NAMES_SHOWN ? "…" : ""}.`]
}

function resourceWarnings(
  { sansLot, aucuneRessource }: LotAssignments,
  rows: readonly ProjectRow[],
): string[] {
  // Unmatched resources are named and replace the general sentence, which is kept for files where
  // no resource was found but tasks still carry one or a cost.
  if (sansLot.length > 0) {
    return warning(
      sansLot.length,
      "Les ressources sans lot correspondant dans le projet ne sont pas reprises",
      sansLot,
    )
  }
  const carriesCosts = rows.some(({ fields }) => fields.one("ResourceUID").texte || fields.one("Cost").texte)
  return aucuneRessource && carriesCosts
    ? [
        "Les ressources, affectations et coûts de Project ne sont pas repris : Orvel planifie par tâches, lots et entreprises.",
      ]
    : []
}

function summaryLinkWarnings(count: number): string[] {
  if (count === 0) return []
  const links =
    count === 1
      ? "1 lien d’une tâche récapitulative ramené"
      : `${count} liens d’une tâche récapitulative ramenés`
  return [`${links} à Fin-Début : ici, une récapitulative précède par sa fin et succède par son début.`]
}
