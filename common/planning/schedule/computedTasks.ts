import type { PlanningTask } from "../planning.ts"
import type { Placements } from "./criticalPath.ts"
import type { OutlinePositions } from "./outline.ts"
import type { WorkingCalendar } from "./workingCalendar.ts"

export interface ComputedTask {
  id: string
  /** Row number: position in outline order, from 1. */
  numero: number
  recapitulative: boolean
  jalon: boolean
  /** Working-day indexes: the task occupies `es` included to `ef` excluded. */
  es: number
  ef: number
  debut: string
  fin: string
  duree: number
  /** Total float; negative when a date to hold is already missed. */
  marge: number
  critique: boolean
  avancement: number
  conflit: string | null
}

export interface Schedule {
  ok: true
  taches: Map<string, ComputedTask>
  debut: string
  fin: string
  duree: number
}

export type ScheduleResult = Schedule | { ok: false; erreur: string }

/** Turns the indexes of leaf tasks into dates, and gathers them in their summaries. */
export function datedTasks(
  { taches, parent, derniere }: OutlinePositions,
  placements: Placements,
  lateStarts: Float64Array,
  calendar: WorkingCalendar,
): Schedule {
  const lastFirst: ComputedTask[] = []
  const envelopes = new Map<number, Envelope>()
  let start = Infinity
  let end = -Infinity
  let firstDay = Infinity
  let lastDay = -Infinity

  // From the last row up, so that a summary comes after everything it holds.
  for (let position = taches.length - 1; position >= 0; position--) {
    const tache = taches[position]!
    let task: ComputedTask
    if (derniere[position]! > position) {
      task = summaryTask(tache, position, envelopes.get(position)!)
    } else {
      const es = placements.es[position]!
      const ef = placements.ef[position]!
      const first = es === ef && placements.finDeJour[position] === 1 ? es - 1 : es
      const last = es === ef ? first : ef - 1
      const marge = lateStarts[position]! - es
      const dates = placements.dates[position]
      const fini = dates?.fini ?? false
      task = {
        id: tache.id,
        numero: position + 1,
        recapitulative: false,
        jalon: placements.jours[position] === 0,
        es,
        ef,
        debut: calendar.jour(first),
        fin: calendar.jour(last),
        duree: ef - es,
        marge,
        critique: !fini && marge <= 0,
        avancement: fini ? 100 : percent(tache.avancement),
        conflit: dates?.conflit ?? null,
      }
      if (es < start) start = es
      if (ef > end) end = ef
      if (first < firstDay) firstDay = first
      if (last > lastDay) lastDay = last
    }
    lastFirst.push(task)
    const above = parent[position]!
    if (above >= 0) envelopes.set(above, gather(envelopes.get(above), task))
  }

  const byId = new Map<string, ComputedTask>()
  for (const task of lastFirst.reverse()) byId.set(task.id, task)
  const origin = Math.min(0, start)
  const isEmpty = taches.length === 0
  return {
    ok: true,
    taches: byId,
    debut: calendar.jour(isEmpty ? origin : firstDay),
    fin: calendar.jour(Math.max(origin, lastDay)),
    duree: isEmpty ? 0 : end - start,
  }
}

function percent(avancement: number): number {
  return Math.min(100, Math.max(0, Math.round(avancement) || 0))
}

/** What a summary takes from its children. */
interface Envelope {
  es: number
  ef: number
  debut: string
  fin: string
  marge: number
  critique: boolean
  enfants: number
  duree: number
  avancement: number
  /** Weighted by the children's durations. */
  avancementPondere: number
}

/** Adds a child to its summary's envelope; children come last first. */
function gather(envelope: Envelope | undefined, child: ComputedTask): Envelope {
  const { es, ef, debut, fin, marge, critique, duree, avancement } = child
  if (!envelope) {
    const avancementPondere = avancement * duree
    return { es, ef, debut, fin, marge, critique, enfants: 1, duree, avancement, avancementPondere }
  }
  if (es <= envelope.es) {
    envelope.es = es
    envelope.debut = debut
  }
  if (ef > envelope.ef) {
    envelope.ef = ef
    envelope.fin = fin
  }
  envelope.marge = Math.min(envelope.marge, marge)
  envelope.critique ||= critique
  envelope.enfants++
  envelope.duree += duree
  envelope.avancement += avancement
  envelope.avancementPondere += avancement * duree
  return envelope
}

function summaryTask(tache: PlanningTask, position: number, envelope: Envelope): ComputedTask {
  const { es, ef, debut, fin, marge, critique, enfants, duree, avancement, avancementPondere } = envelope
  return {
    id: tache.id,
    numero: position + 1,
    recapitulative: true,
    jalon: false,
    es,
    ef,
    // Milestones alone, one at the end of a day and one at the start of the next, can come in reverse.
    debut: debut < fin ? debut : fin,
    fin: debut < fin ? fin : debut,
    duree: ef - es,
    marge,
    critique,
    avancement: Math.round(duree > 0 ? avancementPondere / duree : avancement / enfants),
    conflit: null,
  }
}
