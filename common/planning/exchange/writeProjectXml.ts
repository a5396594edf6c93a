/*
 * Builds a Microsoft Project XML document as a tree of plain objects, which XMLBuilder turns into
 * text at the end. Tasks, links and assignments refer to one another by the position of a row,
 * from 1, so `tasks` and `assignments` must receive the same rows in the same order. Dates,
 * durations and summary state come from the computed schedule, and a row without an entry there
 * yields no task. Lots in use become resources, numbered in the order of the directory. Free texts
 * pass through `text`, which makes an empty one undefined so that its element is left out.
 */
import XMLBuilder from "fast-xml-builder"
import { publicHolidays } from "../../calendar/frenchWorkingDays.ts"
import { isIsoDate } from "../../calendar/isoDate.ts"
import { isBarColour } from "../barPalette.ts"
import { plannedDays } from "../durations.ts"
import type { CalendarFields, NonWorkingPeriod, TaskLink } from "../planning.ts"
import type { ComputedTask, Schedule } from "../schedule/computedTasks.ts"
import type { OutlineEntry } from "../schedule/outline.ts"
import {
  BUILDING_FIELD,
  COLOUR_FIELD,
  CONSTRAINT_CODES,
  EXCEPTION_DAYS,
  FORMAT_DAYS,
  FORMAT_PERCENT,
  LINK_CODES,
  MINUTES_PER_DAY,
  type ProjectDirectory,
} from "./projectXmlCodes.ts"

/** Keys are elements, in order; a list repeats its element, undefined leaves it out. */
type Elements = { [name: string]: string | number | undefined | Elements | Elements[] }

/** Writes a planning as a Microsoft Project XML document. */
export function writeProjectXml(
  header: CalendarFields & { nom: string },
  rows: readonly OutlineEntry[],
  liens: readonly TaskLink[],
  schedule: Schedule,
  directory: ProjectDirectory,
): string {
  const buildings = new Map(directory.lieux.map(({ id, nom }) => [id, nom]))
  // May hold null for tasks without a lot, which matches no lot of the directory.
  const usedLots = new Set(rows.map(({ t }) => t.lotId))
  const lots = directory.lots.filter(({ id }) => usedLots.has(id))
  // A custom field is declared only when some row has a value to write in it: a valid bar colour,
  // or a building found in the directory.
  const fields = [
    ...(rows.some(({ t }) => isBarColour(t.couleur)) ? [COLOUR_FIELD] : []),
    ...(rows.some(({ t }) => buildings.has(t.lieuId ?? "")) ? [BUILDING_FIELD] : []),
  ]
  // The order of the keys is the order of the elements in the document, which the Project format
  // prescribes.
  const project: Elements = {
    Name: text(header.nom),
    Title: text(header.nom),
    ScheduleFromStart: 1,
    StartDate: morning(header.debutLe),
    CalendarUID: 1,
    DefaultStartTime: "08:00:00",
    DefaultFinishTime: "17:00:00",
    MinutesPerDay: MINUTES_PER_DAY,
    MinutesPerWeek: 5 * MINUTES_PER_DAY,
    DaysPerMonth: 20,
    DurationFormat: FORMAT_DAYS,
    ExtendedAttributes: fields.length > 0 ? { ExtendedAttribute: fields } : undefined,
    Calendars: { Calendar: calendar(header, schedule) },
    Tasks: { Task: tasks(rows, liens, schedule, buildings) },
  }
  if (lots.length > 0) {
    // Set after the object is built, so that Resources and Assignments follow Tasks. Without a lot
    // in use, neither element is written.
    project.Resources = {
      Resource: lots.map(({ num, designation }, index) => ({
        UID: index + 1,
        ID: index + 1,
        Name: text(`Lot ${num} — ${designation}`),
        Initials: text(num),
        Type: 1,
      })),
    }
    // The numbers given to lots here must equal the resource UIDs above; both are the index in
    // `lots` plus 1.
    project.Assignments = {
      Assignment: assignments(rows, schedule, new Map(lots.map(({ id }, index) => [id, index + 1]))),
    }
  }
  return new XMLBuilder({ ignoreAttributes: false, format: true }).build({
    "?xml": { "@_version": "1.0", "@_encoding": "UTF-8", "@_standalone": "yes" },
    Project: { "@_xmlns": "http://schemas.microsoft.com/project", ...project },
  })
}

function calendar(header: CalendarFields, schedule: Schedule): Elements {
  // Twice four hours make the 480 minutes of MINUTES_PER_DAY. Changing one without the other would
  // make durations disagree with the days they fill.
  const hours = {
    WorkingTime: [
      { FromTime: "08:00:00", ToTime: "12:00:00" },
      { FromTime: "13:00:00", ToTime: "17:00:00" },
    ],
  }
  // 1 is Sunday.
  const weekDays = [1, 2, 3, 4, 5, 6, 7].map((day) =>
    day === 1 || day === 7
      ? { DayType: day, DayWorking: 0 }
      : { DayType: day, DayWorking: 1, WorkingTimes: hours },
  )
  const exceptions = projectCalendarExceptions(header.debutLe, schedule.fin, header.chomes)
  return {
    UID: 1,
    Name: "Standard",
    IsBaseCalendar: 1,
    WeekDays: { WeekDay: weekDays },
    Exceptions: exceptions.length > 0 ? { Exception: exceptions } : undefined,
  }
}

/** The public holidays between two dates, and every non-working period of the planning. */
export function projectCalendarExceptions(
  first: string,
  last: string,
  chomes: readonly NonWorkingPeriod[],
): Elements[] {
  // Periods with an invalid or reversed date are dropped. ISO dates sort as text in the order of
  // time, so plain comparisons are enough here and below.
  const periods = chomes.filter(({ du, au }) => isIsoDate(du) && isIsoDate(au) && du <= au)
  const closed = periods.map(({ du, au, libelle }) => ({ du, au, nom: libelle || "Période chômée" }))
  // Goes through whole years, then keeps the days within the range: from 2024-11-20 to 2025-02-10,
  // 25 December and 1 January stay while 11 November 2024 falls out.
  for (let year = Number(first.slice(0, 4)); year <= Number(last.slice(0, 4)); year++) {
    for (const day of publicHolidays(year)) {
      if (first <= day && day <= last) closed.push({ du: day, au: day, nom: "Férié" })
    }
  }
  // Sorts the local list, so the caller's `chomes` keeps its order. On the same start, a period of
  // the planning stays ahead of a holiday.
  return closed
    .sort((a, b) => (a.du < b.du ? -1 : a.du > b.du ? 1 : 0))
    .map(({ du, au, nom }) => ({
      EnteredByOccurrence: 0,
      TimePeriod: { FromDate: `${du}T00:00:00`, ToDate: `${au}T23:59:00` },
      Occurrences: 1,
      Name: text(nom),
      Type: EXCEPTION_DAYS,
      DayWorking: 0,
    }))
}

function tasks(
  rows: readonly OutlineEntry[],
  liens: readonly TaskLink[],
  schedule: Schedule,
  buildings: ReadonlyMap<string, string>,
): Elements[] {
  // Numbers are given before rows without a computed task are dropped, so they agree with those in
  // `assignments` even when some are skipped.
  const numbers = new Map(rows.map(({ t }, index) => [t.id, index + 1]))
  // Project stores a link under its successor, hence the grouping by that end.
  const entering = Map.groupBy(liens, (lien) => lien.successeurId)
  return rows.flatMap((row) => {
    const computed = schedule.taches.get(row.t.id)
    if (!computed) return []
    // Lags are written in tenths: 2 days give 2 × 480 × 10 = 9600, and 25 percent gives 250. A
    // predecessor that isn't among the rows has no number, so its link is left out.
    return [
      {
        ...taskFields(row, numbers.get(row.t.id)!, computed),
        ExtendedAttribute: [
          ...(isBarColour(row.t.couleur) ? [{ FieldID: COLOUR_FIELD.FieldID, Value: row.t.couleur }] : []),
          ...(buildings.has(row.t.lieuId ?? "")
            ? [{ FieldID: BUILDING_FIELD.FieldID, Value: text(buildings.get(row.t.lieuId!)) }]
            : []),
        ],
        PredecessorLink: (entering.get(row.t.id) ?? [])
          .filter((lien) => numbers.has(lien.predecesseurId))
          .map((lien) => ({
            PredecessorUID: numbers.get(lien.predecesseurId)!,
            Type: LINK_CODES[lien.type],
            CrossProject: 0,
            LinkLag: lien.decalagePct == null ? lien.decalage * MINUTES_PER_DAY * 10 : lien.decalagePct * 10,
            LagFormat: lien.decalagePct == null ? FORMAT_DAYS : FORMAT_PERCENT,
          })),
      },
    ]
  })
}

function taskFields({ t, niveau }: OutlineEntry, number: number, computed: ComputedTask): Elements {
  // The dates taken from another planning would be lost: the file holds them as a start to keep.
  const { contrainte, contrainteLe } = t.sousPlanningId
    ? ({ contrainte: "DOIT_COMMENCER_LE", contrainteLe: computed.debut } as const)
    : t
  // A summary, a DPTOT task or one without a valid date is written as DPTOT with no
  // ConstraintDate.
  const isConstrained = !computed.recapitulative && contrainte !== "DPTOT" && isIsoDate(contrainteLe)
  // Work started and finished over one weekend spans no working day, and is no milestone all the same.
  const days = computed.duree || (computed.recapitulative ? 0 : plannedDays(t.duree))
  // Three days become 3 × 480 / 60 = 24 hours, "PT24H0M0S". `niveau` starts at 0 and OutlineLevel
  // at 1.
  return {
    UID: number,
    ID: number,
    Name: text(t.nom),
    OutlineLevel: niveau + 1,
    Start: morning(computed.debut),
    Finish: evening(computed.fin),
    Duration: `PT${(days * MINUTES_PER_DAY) / 60}H0M0S`,
    DurationFormat: FORMAT_DAYS,
    Milestone: computed.jalon ? 1 : 0,
    Summary: computed.recapitulative ? 1 : 0,
    ConstraintType: isConstrained ? CONSTRAINT_CODES[contrainte] : CONSTRAINT_CODES.DPTOT,
    ConstraintDate: isConstrained ? morning(contrainteLe) : undefined,
    PercentComplete: computed.avancement,
    ActualStart: isIsoDate(t.debutReelLe) ? morning(t.debutReelLe) : undefined,
    ActualFinish: isIsoDate(t.finReelleLe) ? evening(t.finReelleLe) : undefined,
    Deadline: isIsoDate(t.echeanceLe) ? evening(t.echeanceLe) : undefined,
    Notes: text(t.note),
  }
}

function assignments(
  rows: readonly OutlineEntry[],
  schedule: Schedule,
  resources: ReadonlyMap<string, number>,
): Elements[] {
  // TaskUID is taken before the filter to remain the row's number, the assignment's UID after it
  // to run without gaps: if row 2 of 3 is a summary, tasks 1 and 3 get assignments 1 and 2.
  // Resource numbers start at 1, so the truth test drops only rows without one.
  return rows
    .map(({ t }, index) => ({ task: t, TaskUID: index + 1, ResourceUID: resources.get(t.lotId ?? "") }))
    .filter(({ task, ResourceUID }) => ResourceUID && schedule.taches.get(task.id)?.recapitulative === false)
    .map(({ TaskUID, ResourceUID }, index) => ({ UID: index + 1, TaskUID, ResourceUID, Units: 1 }))
}

/**
 * Has to agree with DefaultStartTime and the first WorkingTime, as `evening` does with the end of
 * the day.
 */
function morning(date: string): string {
  return `${date}T08:00:00`
}

function evening(date: string): string {
  return `${date}T17:00:00`
}

/** Nothing for an empty text; characters that XML can't hold are left out. */
function text(value: string | null | undefined): string | undefined {
  // A lone surrogate becomes U+FFFD; control characters other than tab and line breaks disappear.
  // A text with nothing left after that counts as empty too.
  return value?.toWellFormed().replaceAll(/[^\P{Cc}\t\n\r]|[\uFFFE\uFFFF]/gu, "") || undefined
}
