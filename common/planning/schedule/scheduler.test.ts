/*
 * Pins down the dates, floats, conflicts and refusals of the scheduler, first on small contents
 * with hand-written results, then on generated ones. Indexes count working days from Monday
 * 2025-03-03: 0 is 03-03 and 5 is 03-10. An end index is excluded, so five days from 0 end at 5
 * and are dated to 03-07. The property tests work out starts and floats again from the links
 * between leaves, and compare them with what the scheduler answers.
 */
import * as fc from "fast-check"
import { describe, expect, it } from "vitest"
import type { CalendarFields, PlanningContent, PlanningTask, TaskLink } from "../planning.ts"
import { anyContent, validContent } from "../testing/anyContent.ts"
import { links, tasks } from "../testing/contents.ts"
import type { Schedule } from "./computedTasks.ts"
import { descendantsOf } from "./outline.ts"
import { computeSchedule } from "./scheduler.ts"
import { WorkingCalendar } from "./workingCalendar.ts"

const header: CalendarFields = { debutLe: "2025-03-03", chomes: [] }

/**
 * Throws on a refusal, so that tests of dates fail with the scheduler's own message. Refusals are
 * tested by calling `computeSchedule` directly.
 */
function schedule(taches: PlanningTask[], liens: TaskLink[] = [], fields = header): Schedule {
  const result = computeSchedule(fields, taches, liens)
  if (!result.ok) throw new Error(result.erreur)
  return result
}

/** "03-03 → 03-07", or one date for a single day. */
function days(result: Schedule, id: string): string {
  const { debut, fin } = result.taches.get(id)!
  return debut === fin ? debut.slice(5) : `${debut.slice(5)} → ${fin.slice(5)}`
}

describe("dates", () => {
  // In a link's type the first letter is the side of the predecessor and the second that of the
  // successor, F for its end and D for its start; without a type it is FD. In "S>B FD+1", x ends
  // at 2 + 3 = 5 and y at 3, so B starts at the later of 6 and 4, which is 03-11.
  it.each<[string, Parameters<typeof tasks>[0], string[], Record<string, string>]>([
    [
      "a chain, its milestone on the day the last task ends",
      { A: 5, B: 3, M: 0 },
      ["A>B", "B>M"],
      { A: "03-03 → 03-07", B: "03-10 → 03-12", M: "03-12" },
    ],
    [
      "milestones on the day a task starts or ends, and what follows them",
      { A: 5, atStart: 0, atEnd: 0, next: 1 },
      ["A>atStart DD", "A>atEnd", "atEnd>next"],
      { atStart: "03-03", atEnd: "03-07", next: "03-10" },
    ],
    [
      "a milestone asked for by the end of one task and the start of another",
      { A: 5, B: 5, M: 0, N: 0 },
      ["A>M", "B>M DD+5", "A>N DD+5", "B>N"],
      { M: "03-07", N: "03-07" },
    ],
    [
      "percent lags, halves rounded up",
      { A: 5, B: 3, C: 3, D: 3 },
      ["A>B DD+30%", "A>C FD-30%", "A>D FD-50%"],
      { B: "03-05 → 03-07", C: "03-07 → 03-11", D: "03-06 → 03-10" },
    ],
    ["a lead", { A: 5, B: 3 }, ["A>B FD-2"], { B: "03-06 → 03-10" }],
    ["finish to finish", { A: 5, B: 3 }, ["A>B FF+1"], { B: "03-06 → 03-10" }],
    ["nothing before the first day", { A: 5, C: 8 }, ["A>C DF"], { C: "03-03 → 03-12" }],
    [
      "milestones dated on a weekend",
      {
        end: { duree: 0, contrainte: "FIN_AU_PLUS_TOT_LE", contrainteLe: "2025-03-08" },
        start: { duree: 0, contrainte: "DEBUT_AU_PLUS_TOT_LE", contrainteLe: "2025-03-08" },
      },
      [],
      { end: "03-07", start: "03-10" },
    ],
    [
      "actual dates, which override the links",
      {
        A: 5,
        early: { finReelleLe: "2025-03-05" },
        shorter: { duree: 5, debutReelLe: "2025-03-04", finReelleLe: "2025-03-05" },
        next: 2,
      },
      ["A>early", "A>shorter", "shorter>next"],
      { early: "02-27 → 03-05", shorter: "03-04 → 03-05", next: "03-06 → 03-07" },
    ],
    [
      "a summary, linked as its leaves are",
      { A: 2, S: 1, x: { duree: 3, parentId: "S" }, y: { duree: 1, parentId: "S" }, B: 1 },
      ["A>S", "S>B FD+1"],
      { S: "03-05 → 03-07", x: "03-05 → 03-07", y: "03-05", B: "03-11" },
    ],
    [
      "what a summary within a summary holds",
      { A: 2, S: 1, T: { parentId: "S" }, x: { duree: 3, parentId: "T" }, B: 1 },
      ["A>S", "S>B"],
      { T: "03-05 → 03-07", x: "03-05 → 03-07", B: "03-10" },
    ],
    [
      "a summary of milestones that stand on both sides of a night",
      { A: 5, S: 1, after: { duree: 0, parentId: "S" }, before: { duree: 0, parentId: "S" } },
      ["A>after FD", "A>before FD"],
      { S: "03-07" },
    ],
  ])("%s", (_, fields, liens, expected) => {
    // Only the ids in `expected` are compared, so a row can leave out the tasks that merely set
    // the scene.
    const result = schedule(tasks(fields), links(...liens))
    expect(Object.fromEntries(Object.keys(expected).map((id) => [id, days(result, id)]))).toEqual(expected)
  })

  it("spans the planning from its first to its last day", () => {
    // The milestone adds no day: 5 + 3 = 8, and M shares the last day of B.
    expect(schedule(tasks({ A: 5, B: 3, M: 0 }), links("A>B", "B>M"))).toMatchObject({
      debut: "2025-03-03",
      fin: "2025-03-12",
      duree: 8,
    })
    // Without tasks, both dates fall on the first working day: 03-01 is a Saturday, so they move
    // to Monday 03-03.
    expect(schedule([], [], { debutLe: "2025-03-01", chomes: [] })).toMatchObject({
      debut: "2025-03-03",
      fin: "2025-03-03",
      duree: 0,
    })
    // An actual end may pull a task before the first day of the planning: five days that end at 3
    // start at -2, which is 02-27.
    expect(schedule(tasks({ A: { finReelleLe: "2025-03-05" } })).debut).toBe("2025-02-27")
  })
})

describe("floats, conflicts and progress", () => {
  it("counts the float of a task that may wait", () => {
    // B can't start before A ends at 5. The short task ends at 2 and may slip to 5 without moving
    // B, hence its float of 3.
    const { taches } = schedule(tasks({ A: 5, short: 2, B: 1 }), links("A>B", "short>B"))
    expect([...taches.values()].map(({ marge, critique }) => [marge, critique])).toEqual([
      [0, true],
      [3, false],
      [0, true],
    ])
  })

  // The last column is the float of A, which ends at 5. B's own date sets how late B may start,
  // and A gets the difference: with an end no later than 03-10, B must end by 6, so start by 3,
  // and 3 - 5 = -2. The two "au plus tôt" dates push B later instead, which leaves A room and
  // raises no conflict.
  it.each<[PlanningTask["contrainte"], string, string, string | null, number]>([
    [
      "DOIT_COMMENCER_LE",
      "2025-03-05",
      "03-05 → 03-07",
      "Les liens la feraient commencer après la date imposée.",
      -3,
    ],
    [
      "DOIT_FINIR_LE",
      "2025-03-11",
      "03-07 → 03-11",
      "Les liens la feraient finir après la date imposée.",
      -1,
    ],
    [
      "DEBUT_AU_PLUS_TARD_LE",
      "2025-03-07",
      "03-10 → 03-12",
      "Elle commence après sa date de début au plus tard.",
      -1,
    ],
    [
      "FIN_AU_PLUS_TARD_LE",
      "2025-03-10",
      "03-10 → 03-12",
      "Elle finit après sa date de fin au plus tard.",
      -2,
    ],
    ["DEBUT_AU_PLUS_TOT_LE", "2025-03-12", "03-12 → 03-14", null, 2],
    ["FIN_AU_PLUS_TOT_LE", "2025-03-13", "03-11 → 03-13", null, 1],
  ])("%s %s after a five-day task", (contrainte, contrainteLe, dates, conflit, floatBefore) => {
    const result = schedule(tasks({ A: 5, B: { duree: 3, contrainte, contrainteLe } }), links("A>B"))
    expect(days(result, "B")).toBe(dates)
    expect(result.taches.get("B")!.conflit).toBe(conflit)
    expect(result.taches.get("A")!.marge).toBe(floatBefore)
  })

  it("warns of a missed deadline unless the task is finished or has another conflict", () => {
    // The deadline of 03-05 allows an end at 3 at the latest, and four days from 0 end at 4.
    const late = { duree: 4, echeanceLe: "2025-03-05" }
    const { taches } = schedule(
      tasks({
        late,
        done: { ...late, debutReelLe: "2025-03-03", finReelleLe: "2025-03-06" },
        both: { ...late, contrainte: "FIN_AU_PLUS_TARD_LE", contrainteLe: "2025-03-04" },
      }),
    )
    // A finished task keeps its negative float but is neither critical nor in conflict. In the
    // last row the constraint allows an end at 2, earlier than the deadline, so it sets the float
    // to 2 - 4 = -2 and its message comes first.
    expect([...taches.values()].map(({ conflit, critique, marge }) => [conflit, critique, marge])).toEqual([
      ["Elle finit après son échéance.", true, -1],
      [null, false, -1],
      ["Elle finit après sa date de fin au plus tard.", true, -2],
    ])
  })

  it("weighs the progress of a summary by durations", () => {
    const result = schedule(
      tasks({
        S: 1,
        A: { duree: 5, avancement: 50, parentId: "S" },
        B: { duree: 3, parentId: "S" },
        M: { duree: 0, finReelleLe: "2025-03-04", parentId: "S" },
      }),
    )
    // (5 × 50 + 3 × 0) / 8 = 31.25, rounded to 31. The milestone is done but weighs nothing,
    // having no duration.
    expect(result.taches.get("S")).toMatchObject({ avancement: 31, recapitulative: true, jalon: false })
    expect(result.taches.get("M")).toMatchObject({ avancement: 100, jalon: true, numero: 4 })
  })
})

describe("refusals", () => {
  const summary = { S: 1, x: { parentId: "S" }, y: { parentId: "S" }, A: 1 }
  // A loop is looked for between leaves: with "S>A" and "A>x", the link of S counts for x, so x
  // and A wait for each other and S isn't named. A longer loop names four tasks, then an ellipsis;
  // f, which only follows the loop, isn't part of it.
  it.each<[string, Parameters<typeof tasks>[0], string[]]>([
    ["Un lien vise une tâche qui n’existe plus.", { A: 1 }, ["A>B"]],
    ["« A » ne peut pas se précéder elle-même.", { A: 1 }, ["A>A"]],
    ["« A » est liée deux fois à « B ».", { A: 1, B: 1 }, ["A>B", "A>B DD"]],
    ["« x » et « S » : une tâche ne se lie pas à sa tâche récapitulative.", summary, ["x>S"]],
    [
      "« S » est une tâche récapitulative : elle ne précède que par sa fin (Fin-Début ou Fin-Fin), pas par un lien Début-Début.",
      summary,
      ["S>A DD"],
    ],
    [
      "« S » est une tâche récapitulative : elle ne succède que par son début (Fin-Début ou Début-Début), pas par un lien Fin-Fin.",
      summary,
      ["A>S FF"],
    ],
    [
      "« S » est une tâche récapitulative : un décalage en % se compte sur la durée d'une tâche simple.",
      summary,
      ["S>A FD+0%"],
    ],
    [
      "Les liens forment une boucle : « a », « b », « c », « d »… s’attendent les unes les autres.",
      { a: 1, b: 1, c: 1, d: 1, e: 1, f: 1 },
      ["a>b", "b>c", "c>d", "d>e", "e>a", "e>f"],
    ],
    [
      "Les liens forment une boucle : « x », « A » s’attendent les unes les autres.",
      { S: 1, x: { parentId: "S" }, A: 1 },
      ["S>A", "A>x"],
    ],
    [
      "Une tâche est rattachée à elle-même par ses tâches récapitulatives.",
      { A: { parentId: "B" }, B: { parentId: "A" } },
      [],
    ],
  ])("%s", (erreur, fields, liens) => {
    // Compares the whole answer, so a refusal can't carry half-computed dates along with its
    // message.
    expect(computeSchedule(header, tasks(fields), links(...liens))).toEqual({ ok: false, erreur })
  })

  // Both faults are present in the first call, which fixes their order: a caller sees the repeated
  // id until it is gone, then the date.
  it("names repeated ids before an invalid first day", () => {
    const invalid = { debutLe: "2025-02-30", chomes: [] }
    const twice = [...tasks({ A: 1 }), ...tasks({ A: 1 })]
    expect(computeSchedule(invalid, twice, [])).toEqual({
      ok: false,
      erreur: "Deux tâches portent le même identifiant.",
    })
    expect(computeSchedule(invalid, [], [])).toEqual({
      ok: false,
      erreur: "La date de début du planning est invalide.",
    })
    // A calendar can be built on an invalid first day without throwing; the refusal comes from the
    // scheduler, as it does for a plain header.
    expect(computeSchedule(new WorkingCalendar(invalid), [], []).ok).toBe(false)
  })
})

describe("what always holds", () => {
  it("answers any content without throwing, twice the same, and leaves it untouched", async () => {
    await fc.assert(
      fc.property(anyContent, ({ taches, liens }) => {
        // Copied before the first call, because a sort in place or a write on a task would
        // otherwise change both sides of the comparison.
        const before = structuredClone({ taches, liens })
        const first = computeSchedule(header, taches, liens)
        // The second call gets a ready-made calendar, so this also checks that both forms of
        // header give the same result.
        expect(computeSchedule(new WorkingCalendar(header), taches, liens)).toEqual(first)
        expect({ taches, liens }).toEqual(before)
      }),
    )
  })

  /** One entry for each pair of leaves that a link joins, as the rules of links are written. */
  function leafLinks(content: PlanningContent): TaskLink[] {
    // A task with nothing below it stands for itself. Otherwise the summaries in between are
    // dropped, since only leaves have a placement that links act on.
    const leavesOf = (id: string) => {
      const below = descendantsOf(content, id)
      return below.length === 0
        ? [id]
        : below.filter((other) => !content.taches.some((tache) => tache.parentId === other))
    }
    // Each leaf of one side is paired with each leaf of the other: two leaves before three make
    // six links, all with the type and lag of the original.
    return content.liens.flatMap((lien) =>
      leavesOf(lien.predecesseurId).flatMap((predecesseurId) =>
        leavesOf(lien.successeurId).map((successeurId) => ({ ...lien, predecesseurId, successeurId })),
      ),
    )
  }

  it("starts each task as early as its links allow, and lets it slip by its float and no more", async () => {
    await fc.assert(
      fc.property(validContent, (content) => {
        const calendar = new WorkingCalendar(header)
        const { taches } = schedule(content.taches, content.liens)
        const edges = leafLinks(content).map((lien) => {
          const from = taches.get(lien.predecesseurId)!
          const to = taches.get(lien.successeurId)!
          // A percentage counts on the predecessor's duration, and `Math.round` takes halves
          // upwards: 30% of 5 days gives 2, but -30% gives -1 and -50% gives -2.
          const lag =
            lien.decalagePct === null || lien.decalagePct === undefined
              ? lien.decalage
              : Math.round((from.duree * lien.decalagePct) / 100)
          return { lien, from, to, lag }
        })
        const leaves = content.taches.filter((tache) => !taches.get(tache.id)!.recapitulative)
        // The end that floats are measured from. The 0 covers a planning without leaves, where
        // `Math.max` would give -Infinity.
        const end = Math.max(0, ...leaves.map((leaf) => taches.get(leaf.id)!.ef))

        for (const leaf of leaves) {
          const computed = taches.get(leaf.id)!
          const isFree =
            leaf.contrainteLe == null && !leaf.debutReelLe && !leaf.finReelleLe && !leaf.echeanceLe
          // Tasks with dates of their own are not explained by links alone. They are skipped here,
          // but still count as neighbours through `edges`.
          if (!isFree) continue
          const asked = edges
            .filter(({ to }) => to === computed)
            .map(({ lien, from, lag }) => {
              const fromEnd = lien.type === "FD" || lien.type === "FF"
              const start = (fromEnd ? from.ef : from.es) + lag
              // FF and DF links ask for an end, so the duration is taken off to get a start. A
              // predecessor with a span is at a day's end when the link leaves from its end; a
              // milestone passes on the side where it stands itself, seen from its being dated
              // before its own index.
              return {
                start: start - (lien.type === "FF" || lien.type === "DF" ? leaf.duree : 0),
                atDayEnd: from.duree > 0 ? fromEnd : from.debut < calendar.jour(from.es),
              }
            })
          // The most demanding link wins, and none can pull a task before index 0: a DF link from
          // a task at 0 to one of 8 days asks for -8 and gets 0.
          expect(computed.es).toBe(Math.max(0, ...asked.map(({ start }) => start)))
          expect(computed.ef).toBe(computed.es + leaf.duree)
          // Only links that ask for the start finally kept have a say, and one at a day's end is
          // enough to settle a tie.
          const atDayEnd = asked.some((edge) => edge.start === computed.es && edge.atDayEnd)
          // Index 5 is both Friday night and Monday morning. A milestone there is dated 03-07 when
          // it comes from an end, 03-10 otherwise.
          const firstDay = leaf.duree === 0 && atDayEnd ? computed.es - 1 : computed.es
          expect(computed.debut).toBe(calendar.jour(firstDay))

          const lateEnds = edges
            .filter(({ from }) => from === computed)
            .map(({ lien, to, lag }) => {
              // The float shifts start and end alike, so the successor's latest start is its start
              // plus its float.
              const lateStart = to.es + to.marge
              const late = lien.type === "FD" || lien.type === "DD" ? lateStart : lateStart + to.duree
              // DD and DF links hold back the start of this task, so its duration is added to turn
              // that limit into a latest end.
              return late - lag + (lien.type === "DD" || lien.type === "DF" ? leaf.duree : 0)
            })
          // An equality, so the float is neither too short nor too generous. Without successors,
          // only the end of the planning limits the task.
          expect(computed.ef + computed.marge).toBe(Math.min(end, ...lateEnds))
        }
      }),
      { numRuns: 500 },
    )
  })

  it("keeps every task within the dates of its summary", async () => {
    await fc.assert(
      fc.property(validContent, (content) => {
        const { taches } = schedule(content.taches, content.liens)
        for (const { id, parentId } of content.taches) {
          const task = taches.get(id)!
          // ISO dates sort as text in the order of time, so strings can be compared directly.
          expect(task.debut <= task.fin).toBe(true)
          const summary = taches.get(parentId ?? "")
          // Checked on indexes with the end excluded; a task whose summary isn't in the result has
          // nothing to be compared with.
          if (summary) expect(summary.es <= task.es && task.ef <= summary.ef).toBe(true)
        }
      }),
    )
  })
})
