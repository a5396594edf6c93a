/*
 * Checks the exchange of plannings as Project XML in both directions. Generated and handwritten
 * plannings are scheduled, written and read back, and must keep their dates and details. Small XML
 * builders then imitate files of other tools to pin down how durations, lags, links, closures and
 * resources are converted, and which warnings report what was left out. The last cases feed the
 * reader damaged or oversized input, which must end in a clear message or a planning that
 * computes.
 */
import * as fc from "fast-check"
import { describe, expect, it } from "vitest"
import { newTaskId, type NonWorkingPeriod, type PlanningContent, type PlanningTask } from "../planning.ts"
import { outlineList } from "../schedule/outline.ts"
import { computeSchedule } from "../schedule/scheduler.ts"
import { validContent } from "../testing/anyContent.ts"
import { links, linkTexts, outlineTexts, tasks } from "../testing/contents.ts"
import type { ProjectDirectory } from "./projectXmlCodes.ts"
import { readProjectXml } from "./readProjectXml.ts"
import { writeProjectXml } from "./writeProjectXml.ts"
import { readXml } from "./xmlFields.ts"

/**
 * The lot number "03" has a leading zero on purpose: a resource called "Lot 3" must still find it.
 */
const directory: ProjectDirectory = {
  lots: [
    { id: "gros", num: "03", designation: "Gros œuvre" },
    { id: "cloisons", num: "5", designation: "Cloisons" },
  ],
  lieux: [{ id: "A", nom: "Bâtiment A" }],
}

/**
 * The writer takes a computed schedule along with the rows, so a planning that doesn't compute
 * throws here instead of giving a half-dated file.
 */
function write({ taches, liens }: PlanningContent, chomes: NonWorkingPeriod[] = []): string {
  const header = { nom: "Exécution — Les Tilleuls", debutLe: "2025-03-03", chomes }
  const schedule = computeSchedule(header, taches, liens)
  if (!schedule.ok) throw new Error(schedule.erreur)
  return writeProjectXml(header, outlineList({ taches, liens }), liens, schedule, directory)
}

/**
 * Task ids are made anew at each reading, so the tests match tasks by position or name, not by id.
 */
function read(xml: string) {
  return readProjectXml(readXml(xml), newTaskId, directory)
}

/** A file of another tool. */
function project(inside: string): string {
  // Puts a namespace prefix on each opening and closing tag, so `<Task>` becomes `<p:Task>` and
  // `</Task>` becomes `</p:Task>`. The handwritten files thereby also check that the reader goes
  // by local names.
  return `<?xml version="1.0"?><p:Project xmlns:p="urn:p">${inside.replaceAll(/<(\/?)(\w)/g, "<$1p:$2")}</p:Project>`
}

/**
 * Top-level tasks have outline level 1, unlike `niveau`, which starts at 0. The 40 hours make 5
 * days of eight hours.
 */
function task(uid: number, fields = "", level = 1): string {
  return `<Task><UID>${uid}</UID><Name>t${uid}</Name><OutlineLevel>${level}</OutlineLevel><Duration>PT40H0M0S</Duration>${fields}</Task>`
}

/**
 * Goes inside the task that follows; `uid` is that of its predecessor.
 */
function link(uid: number, fields = ""): string {
  return `<PredecessorLink><PredecessorUID>${uid}</PredecessorUID>${fields}</PredecessorLink>`
}

describe("a file that is read back", () => {
  it("gives the same schedule", async () => {
    // The last choice holds a label that needs escaping and a period that ends before it starts,
    // which must not upset the round trip.
    const closed = fc.constantFrom<NonWorkingPeriod[]>(
      [],
      [{ du: "2025-03-12", au: "2025-03-16" }],
      [
        { du: "2025-03-07", au: "2025-03-10", libelle: "Pont & viaduc" },
        { du: "2025-03-20", au: "2025-03-01" },
      ],
    )
    await fc.assert(
      fc.property(validContent, closed, (content, chomes) => {
        const imported = read(write(content, chomes))
        // A finished task is written as long as it took: only its old conflicts with the plan may change.
        const dated = (
          header: { debutLe: string; chomes: NonWorkingPeriod[] },
          { taches, liens }: PlanningContent,
        ) => {
          // Ids are blanked because reading makes new ones, and rows are compared in outline
          // order. If the imported planning didn't compute, its rows would have no dates and the
          // comparison would fail, since `write` has already shown that the original computes.
          const schedule = computeSchedule(header, taches, liens)
          return outlineList({ taches, liens }).map(({ t }) => {
            const computed = schedule.ok && schedule.taches.get(t.id)!
            return { ...computed, id: "", ...(t.finReelleLe && { conflit: null }) }
          })
        }
        // The start date and closures come from the file on one side and from the test on the
        // other, so the calendar has to survive the trip as well as the tasks.
        expect(dated({ debutLe: imported.debutLe!, chomes: imported.chomes }, imported.contenu)).toEqual(
          dated({ debutLe: "2025-03-03", chomes }, content),
        )
        expect(imported.avertissements).toEqual([])
      }),
    )
  })

  it("keeps names, notes, lots, buildings, colours and links", () => {
    // The name of S mixes markup characters with a control character that XML 1.0 can't hold; it
    // comes back without that character. The lot "inconnu" isn't in the directory.
    const content = {
      taches: tasks({
        S: { nom: 'Phase <1> & "l’été"\u0007', lotId: "gros" },
        x: { parentId: "S", lotId: "cloisons", lieuId: "A", couleur: "#ABCDEF", note: "deux\nlignes" },
        y: { parentId: "S", lotId: "inconnu", echeanceLe: "2025-04-01" },
      }),
      liens: links("x>y FF+2"),
    }
    const xml = write(content)
    // Lags are written in tenths of a minute: 2 days × 480 minutes × 10 = 9600. Of the three tasks
    // with a lot, x alone gets an assignment: S is a summary and the lot of y is unknown.
    expect(xml).toContain("<Duration>PT40H0M0S</Duration>")
    expect(xml).toMatch(/<LinkLag>9600<\/LinkLag>\s*<LagFormat>7</)
    expect(xml.match(/<Assignment>/g)).toHaveLength(1)

    const { nom, contenu, avertissements } = read(xml)
    expect(nom).toBe("Exécution — Les Tilleuls")
    expect(avertissements).toEqual([])
    expect(outlineTexts(outlineList(contenu))).toEqual(['Phase <1> & "l’été"', "  x", "  y"])
    expect(contenu.taches[1]).toMatchObject({
      lotId: "cloisons",
      lieuId: "A",
      couleur: "#abcdef",
      note: "deux\nlignes",
    })
    // The unknown lot comes back as none, without a warning, while the deadline of the same task
    // is kept.
    expect(contenu.taches[2]).toMatchObject({ lotId: null, echeanceLe: "2025-04-01" })
  })

  it("writes neither resources nor custom fields when no task has any", () => {
    expect(write({ taches: tasks({ A: 1 }), liens: [] })).not.toMatch(/Resource|Assignment|ExtendedAttribute/)
  })

  it("keeps the dates that a task takes from another planning", () => {
    // The schedule is computed from a task fixed to 10 March, but the row handed to the writer has
    // lost that constraint and refers to another planning. The date read back can therefore come
    // from the schedule alone, not from the row's own fields.
    const taches = tasks({ A: { duree: 3, contrainte: "DOIT_COMMENCER_LE", contrainteLe: "2025-03-10" } })
    const schedule = computeSchedule({ debutLe: "2025-03-03", chomes: [] }, taches, [])
    const stored = [
      {
        t: { ...taches[0]!, contrainte: "DPTOT", contrainteLe: null, sousPlanningId: "p" } as PlanningTask,
        niveau: 0,
      },
    ]
    if (!schedule.ok) throw new Error(schedule.erreur)
    const xml = writeProjectXml(
      { nom: "", debutLe: "2025-03-03", chomes: [] },
      stored,
      [],
      schedule,
      directory,
    )
    expect(read(xml).contenu.taches[0]).toMatchObject({ contrainteLe: "2025-03-10", duree: 3 })
  })
})

describe("files of other tools", () => {
  // 40 hours at 420 minutes a day make 5.71, rounded to 6. Elapsed time counts five working days
  // per seven full days: 672 hours are four weeks, so 20. A milestone is 0 whatever its duration
  // says, unreadable text gives 0, and huge values stop at 3000.
  it.each<[string, string, string, number]>([
    ["whole days", "", "<Duration>PT40H0M0S</Duration>", 5],
    ["days of seven hours", "<MinutesPerDay>420</MinutesPerDay>", "<Duration>PT40H0M0S</Duration>", 6],
    [
      "four weeks of drying, nights and weekends included",
      "",
      "<Duration>PT672H0M0S</Duration><DurationFormat>8</DurationFormat>",
      20,
    ],
    ["a milestone", "", "<Duration>PT8H0M0S</Duration><Milestone>true</Milestone>", 0],
    ["an unreadable duration", "<MinutesPerDay>-1</MinutesPerDay>", "<Duration>cinq jours</Duration>", 0],
    [
      "an endless duration",
      "<MinutesPerDay>1</MinutesPerDay>",
      "<Duration>PT99999999999999H</Duration>",
      3000,
    ],
  ])("duration: %s", (_, header, duration, days) => {
    const file = project(`${header}<Tasks><Task><UID>1</UID>${duration}</Task></Tasks>`)
    expect(read(file).contenu.taches).toMatchObject([{ nom: "Tâche 1", duree: days }])
  })

  // Lags in time are tenths of a minute, so -9600 is -2 days, and 100800 in an elapsed format is
  // one full week, so 5 working days. Lags in percent are tenths too: 300 is 30 %. An unknown type
  // or an unreadable lag falls back to a plain finish-to-start link.
  it.each([
    ["", "FD"],
    ["<Type>3</Type><LinkLag>-9600</LinkLag><LagFormat>7</LagFormat>", "DD-2"],
    ["<LinkLag>300</LinkLag><LagFormat>19</LagFormat>", "FD+30%"],
    ["<LinkLag>-300</LinkLag><LagFormat>51</LagFormat>", "FD-30%"],
    ["<LinkLag>100800</LinkLag><LagFormat>8</LagFormat>", "FD+5"],
    ["<Type>9</Type><LinkLag>soon</LinkLag>", "FD"],
  ])("lag: %s", (fields, expected) => {
    const { contenu } = read(project(`<Tasks>${task(1)}${task(2, link(1, fields))}</Tasks>`))
    // The link text starts with the ids, which are new at each reading, so the part after the
    // space is compared.
    expect(linkTexts(contenu)[0]!.split(" ")[1]).toBe(expected)
  })

  it("leaves out the links that would keep the planning from computing, and says which", () => {
    // Three links remain: 1 → 4, turned into finish-to-start because 1 is a summary, 4 → 5, kept
    // once though given twice, and 5 → 6. Three are reported as impossible: a summary to its own
    // child, a percent lag after a summary, and 6 → 4, which closes a loop. The link of 4 to
    // itself and the one to the missing task 99 go without a warning.
    const file = `<Tasks>
      ${task(1, "<Summary>1</Summary>")}${task(2, link(1), 2)}
      ${task(3, link(1, "<LinkLag>500</LinkLag><LagFormat>19</LagFormat>"))}
      ${task(4, link(1, "<Type>3</Type>") + link(6) + link(4) + link(99))}
      ${task(5, link(4) + link(4))}${task(6, link(5))}
    </Tasks>`
    const { contenu, avertissements } = read(project(file))
    const computed = computeSchedule({ debutLe: "2025-03-03", chomes: [] }, contenu.taches, contenu.liens)
    expect(computed.ok).toBe(true)
    expect(contenu.liens).toHaveLength(3)
    expect(avertissements).toEqual([
      "1 lien d’une tâche récapitulative ramené à Fin-Début : ici, une récapitulative précède par sa fin et succède par son début.",
      "3 liens impossibles entre ces tâches, non repris : t1 → t2, t1 → t3, t6 → t4.",
    ])
  })

  // The period ends at 23:59 of its last day, so both dates are included.
  const exception = (name: string, from: string, to: string, fields = "") =>
    `<Exception><TimePeriod><FromDate>${from}T00:00:00</FromDate><ToDate>${to}T23:59:00</ToDate></TimePeriod><Name>${name}</Name>${fields}</Exception>`
  // In the first row, 2 August 2025 is a Saturday, so the closure starts on Monday the 4th. The
  // next period begins right after Sunday the 10th, and the merged one takes the label of the
  // earlier, though the file lists it second. In the last row, months count from 0, so 11 is
  // December; the span 2025 to 2027 gives one day a year, not three years of closure.
  it.each<[string, string, [string, string, string][]]>([
    [
      "periods that only a weekend separates become one",
      exception("Suite", "2025-08-11", "2025-08-22") + exception("Congés", "2025-08-02", "2025-08-10"),
      [["2025-08-04", "2025-08-22", "Congés"]],
    ],
    [
      "holidays, weekends and worked days close nothing",
      exception("Fête", "2025-07-14", "2025-07-14") +
        exception("Week-end", "2025-03-08", "2025-03-09") +
        exception("Samedi", "2025-03-10", "2025-03-10", "<DayWorking>true</DayWorking>"),
      [],
    ],
    [
      "a date closed each year closes no more than that date",
      exception(
        "Inventaire",
        "2025-01-01",
        "2027-12-31",
        "<Type>2</Type><Month>11</Month><MonthDay>31</MonthDay>",
      ),
      [
        ["2025-12-31", "2025-12-31", "Inventaire"],
        ["2026-12-31", "2026-12-31", "Inventaire"],
        ["2027-12-31", "2027-12-31", "Inventaire"],
      ],
    ],
  ])("calendar: %s", (_, exceptions, expected) => {
    // The calendar that the project names by UID must be used: the first base calendar has no
    // exceptions, so picking it would give an empty list.
    const file = `<CalendarUID>3</CalendarUID><Calendars>
      <Calendar><UID>1</UID><IsBaseCalendar>1</IsBaseCalendar></Calendar>
      <Calendar><UID>3</UID><IsBaseCalendar>1</IsBaseCalendar><Exceptions>${exceptions}</Exceptions></Calendar>
    </Calendars>`
    expect(read(project(file)).chomes.map(({ du, au, libelle }) => [du, au, libelle])).toEqual(expected)
  })

  it("reads closures kept among the days of the week, and tells of those it can't repeat", () => {
    // Here the closure is a period under a day of type 0 instead of an exception. It has no name,
    // so it gets a default label, and no calendar is named by the project, so the one present is
    // used.
    const older = `<Calendars><Calendar><WeekDays><WeekDay><DayType>0</DayType><DayWorking>0</DayWorking>
      <TimePeriod><FromDate>2025-08-04T00:00:00</FromDate><ToDate>2025-08-08T23:59:00</ToDate></TimePeriod></WeekDay></WeekDays></Calendar></Calendars>`
    expect(read(project(older)).chomes).toEqual([
      { du: "2025-08-04", au: "2025-08-08", libelle: "Période chômée" },
    ])
    // A closure repeated by week has no counterpart as a period. Closing the whole span from 2025
    // to 2027 would be far worse than leaving it out, so it is named in a warning.
    const weekly = exception("Vendredis", "2025-01-01", "2027-12-31", "<Type>6</Type>")
    const repeated = read(
      project(`<Calendars><Calendar><Exceptions>${weekly}</Exceptions></Calendar></Calendars>`),
    )
    expect(repeated).toMatchObject({
      chomes: [],
      avertissements: ["Jours chômés répétés, non repris : Vendredis."],
    })
  })

  it("finds lots by number or designation, and names what matches nothing", () => {
    const resource = (uid: number, name: string, initials = "") =>
      `<Resource><UID>${uid}</UID><Name>${name}</Name><Initials>${initials}</Initials></Resource>`
    const assignment = (taskUid: number, uid: number) =>
      `<Assignment><TaskUID>${taskUid}</TaskUID><ResourceUID>${uid}</ResourceUID></Assignment>`
    const building = "<ExtendedAttribute><FieldID>188744015</FieldID><Value>Tour</Value></ExtendedAttribute>"
    // Task 0 isn't imported, so three lots are expected. Task 1 skips "Grue", which matches no
    // lot, then takes "Lot 3", its first assignment that matches, over the later "cloisons". Task
    // 2 matches by designation, and task 3 has no assignment.
    const { contenu, avertissements } = read(
      project(`<Tasks>${task(0)}${task(1)}${task(2)}${task(3, building)}</Tasks>
        <Resources>${resource(1, "Lot 3", "L")}${resource(2, "Équipe cloisons")}${resource(3, "Grue")}</Resources>
        <Assignments>${assignment(1, 3)}${assignment(1, 1)}${assignment(1, 2)}${assignment(2, 2)}</Assignments>`),
    )
    expect(contenu.taches.map((tache) => tache.lotId)).toEqual(["gros", "cloisons", null])
    expect(avertissements).toEqual([
      "Les ressources sans lot correspondant dans le projet ne sont pas reprises : Grue.",
      "Lieux inconnus du projet, non repris : Tour.",
    ])
  })
})

describe("broken and hostile files", () => {
  const unreadable = "Ce fichier XML est illisible."
  const foreign = /^Ce fichier n’est pas un planning Project/
  // The first four must fail as unreadable XML, including the entity declaration and 100,000 tags
  // that are never closed. The last is well formed but has the wrong root, so it gets a message of
  // its own.
  it.each<[string, string, string | RegExp]>([
    ["no text", "", unreadable],
    ["a truncated file", project(task(1)).slice(0, -20), unreadable],
    ["entities that multiply", '<!DOCTYPE a [<!ENTITY x "xx">]><Project>&x;</Project>', unreadable],
    ["a bottomless file", "<a>".repeat(100_000), unreadable],
    ["another document", "<html/>", foreign],
  ])("%s", (_, text, message) => {
    expect(() => read(text)).toThrow(message)
  })

  it("gives up every loop of a large file within reach", () => {
    const count = 3000
    // Each task follows both its neighbours in a circle: task 1 has 2 and 3000 as predecessors.
    // Every neighbouring pair is thus linked both ways, 6000 links in all, and each pair is a loop
    // by itself. The size also makes a slow search for loops show up as a timeout.
    const tasksInCircles = Array.from({ length: count }, (_, index) =>
      task(index + 1, link(((index + 1) % count) + 1) + link(((index + count - 1) % count) + 1)),
    )
    const { contenu } = read(project(`<Tasks>${tasksInCircles.join("")}</Tasks>`))
    expect(computeSchedule({ debutLe: "2025-03-03", chomes: [] }, contenu.taches, contenu.liens).ok).toBe(
      true,
    )
    // Dropping one link of each pair, and at most one more to open the circle, is enough. Fewer
    // than 2999 links left would mean that harmless ones were given up too.
    expect(contenu.liens.length).toBeGreaterThanOrEqual(count - 1)
  })
})
