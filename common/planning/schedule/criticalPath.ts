/*
 * Computes the earliest and the latest position of each node in two passes over the same order.
 * The forward pass pushes starts along the edges; the backward pass takes the order in reverse and
 * pulls limits back from the successors. Both need `ordre` to put a node before those its edges
 * reach, since a node is read once and never revisited. Subtracting the earliest start from the
 * latest gives the float.
 */
import { plannedDays } from "../durations.ts"
import { DRIVES_END, LEAVES_END, type LinkNetwork, PERCENT_LAG } from "./linkNetwork.ts"
import { type DatedPlacement, hasOwnDates, placeByDates } from "./taskDates.ts"
import type { WorkingCalendar } from "./workingCalendar.ts"

/** Indexed by node of the network; a summary's two points in time span nothing. */
export interface Placements {
  jours: Float64Array
  es: Float64Array
  ef: Float64Array
  /** 1 where `Placement.finDeJour` holds. */
  finDeJour: Uint8Array
  /** Only for leaf tasks with dates of their own. */
  dates: (DatedPlacement | undefined)[]
}

/** The forward pass: each node starts as early as the edges that enter it allow. */
export function earliestPlacements(
  network: LinkNetwork,
  ordre: Int32Array,
  calendar: WorkingCalendar,
): Placements {
  const { noeuds, taches, derniere, premiere, suivante, vers, nature, decalage } = network
  const jours = new Float64Array(noeuds)
  const dated = new Uint8Array(noeuds)
  for (let position = 0; position < taches.length; position++) {
    // A summary keeps 0 days and no dates of its own, whatever its record says.
    if (derniere[position]! > position) continue
    jours[position] = plannedDays(taches[position]!.duree)
    dated[position] = hasOwnDates(taches[position]!) ? 1 : 0
  }

  // -Infinity means that no edge has asked for anything yet.
  const asked = new Float64Array(noeuds).fill(-Infinity)
  const es = new Float64Array(noeuds)
  const ef = new Float64Array(noeuds)
  const finDeJour = new Uint8Array(noeuds)
  const dates = Array.from<DatedPlacement | undefined>({ length: taches.length })
  for (const node of ordre) {
    if (dated[node] === 1) {
      const tache = taches[node]!
      const placement = placeByDates(tache, jours[node]!, asked[node]!, finDeJour[node] === 1, calendar)
      dates[node] = placement
      es[node] = placement.es
      ef[node] = placement.ef
      finDeJour[node] = placement.finDeJour ? 1 : 0
    } else if (asked[node]! >= 0 || isSummaryPoint(network, node)) {
      // A summary point passes on even a negative or infinite start, so that it adds no constraint
      // of its own; a leaf without dates falls back to day 0 below.
      es[node] = asked[node]!
      ef[node] = asked[node]! + jours[node]!
    } else {
      ef[node] = jours[node]!
      finDeJour[node] = 0
    }

    // The comparison also avoids subtracting -Infinity from itself, which would give NaN.
    const span = ef[node]! > es[node]! ? ef[node]! - es[node]! : 0
    for (let edge = premiere[node]!; edge >= 0; edge = suivante[edge]!) {
      const next = vers[edge]!
      const leavesEnd = nature[edge]! & LEAVES_END
      let start = (leavesEnd ? ef[node]! : es[node]!) + lagOf(nature[edge]!, decalage[edge]!, span)
      // The edge asks for an end, so the duration comes off: FF+2 from a task ending at 5 lets a
      // 3-day successor start at 4 and end at 7.
      if (nature[edge]! & DRIVES_END) start -= jours[next]!
      // A task that lasts decides by the end it is left from; a milestone hands on its own flag.
      const atDayEnd = span > 0 ? leavesEnd : finDeJour[node]!
      if (start > asked[next]!) {
        asked[next] = start
        finDeJour[next] = atDayEnd
      } else if (start === asked[next]) {
        // On equal starts, one predecessor at the end of a day is enough.
        finDeJour[next]! |= atDayEnd
      }
    }
  }
  return { jours, es, ef, finDeJour, dates }
}

function isSummaryPoint({ taches, derniere }: LinkNetwork, node: number): boolean {
  return node >= taches.length || derniere[node]! > node
}

/** In working days; a percent counts the predecessor's span, halves rounded up. */
function lagOf(nature: number, decalage: number, span: number): number {
  // 30% of 5 days is 1.5, hence 2; -30% is -1.5, hence -1.
  return nature & PERCENT_LAG ? Math.round((span * decalage) / 100) : decalage
}

/** The backward pass: the latest start of each node that delays neither the planning's end nor a date to hold. */
export function latestStarts(
  network: LinkNetwork,
  ordre: Int32Array,
  { es, ef, dates }: Placements,
): Float64Array {
  const { noeuds, taches, derniere, premiere, suivante, vers, nature, decalage } = network
  const lateStart = new Float64Array(noeuds)
  const lateEnd = new Float64Array(noeuds)
  let end = 0
  for (let position = 0; position < taches.length; position++) {
    if (derniere[position] === position && ef[position]! > end) end = ef[position]!
  }

  for (let taken = noeuds - 1; taken >= 0; taken--) {
    const node = ordre[taken]!
    const span = ef[node]! > es[node]! ? ef[node]! - es[node]! : 0
    let latest = end
    const ownLimit = dates[node]?.auPlusTard
    // A limit earlier than the computed end makes the float negative.
    if (ownLimit !== undefined && ownLimit < latest) latest = ownLimit
    for (let edge = premiere[node]!; edge >= 0; edge = suivante[edge]!) {
      const next = vers[edge]!
      const drivenAt = nature[edge]! & DRIVES_END ? lateEnd[next]! : lateStart[next]!
      let allowed = drivenAt - lagOf(nature[edge]!, decalage[edge]!, span)
      // The limit so far bears on this node's start; adding the span moves it to the end. With
      // DD+2 towards a latest start of 6, a 5-day task may start at 4, so end at 9.
      if (!(nature[edge]! & LEAVES_END)) allowed += span
      if (allowed < latest) latest = allowed
    }
    lateEnd[node] = latest
    lateStart[node] = latest - span
  }
  return lateStart
}
