import type { LinkType, PlanningContent, PlanningTask, TaskLink } from "../planning.ts"
import { LINK_TYPES } from "../planning.ts"
import { quoted, someQuoted } from "../wording.ts"
import { type OutlinePositions, outlinePositions } from "./outline.ts"

/**
 * The links between leaf tasks, without one edge per pair of leaves: a summary takes part as two points in time, one
 * before its leaves (its own position) and one after them (`finDe`), tied to them by finish-to-start edges without lag.
 * The edges leaving a node are chained: `premiere[node]`, then `suivante[edge]`, until -1.
 */
export interface LinkNetwork extends OutlinePositions {
  noeuds: number
  finDe: Int32Array
  premiere: Int32Array
  suivante: Int32Array
  vers: Int32Array
  /** The link that an edge comes from; -1 for an edge between a summary and what it holds. */
  lien: Int32Array
  /** `LEAVES_END`, `DRIVES_END` and `PERCENT_LAG`, added up. */
  nature: Uint8Array
  /** In working days, or in percent of the predecessor's span. */
  decalage: Float64Array
  /** How many edges enter each node. */
  entrees: Int32Array
}

/** The edge leaves the predecessor's end, not its start. */
export const LEAVES_END = 1
/** The edge drives the successor's end, not its start. */
export const DRIVES_END = 2
export const PERCENT_LAG = 4

type Refusal = { ok: false; erreur: string }

/** Why a content is no valid planning, whatever its calendar; nothing when it is one. */
export function contentFault({ taches, liens }: PlanningContent): string | null {
  const outline = outlinePositions(taches)
  const network = repeatedIdFault(outline, taches) ?? linkNetwork(outline, taches, liens)
  const order = network.ok ? scheduleOrder(network.reseau) : network
  return order.ok ? null : order.erreur
}

export function repeatedIdFault(
  { identifiants }: OutlinePositions,
  taches: readonly PlanningTask[],
): Refusal | null {
  return identifiants < taches.length ? refusal("Deux tâches portent le même identifiant.") : null
}

/** Checks the outline and the links one by one, and lays the links out for the schedule. */
export function linkNetwork(
  outline: OutlinePositions,
  taches: readonly PlanningTask[],
  liens: readonly TaskLink[],
): { ok: true; reseau: LinkNetwork } | Refusal {
  if (outline.taches.length < taches.length) {
    return refusal("Une tâche est rattachée à elle-même par ses tâches récapitulatives.")
  }
  const from = new Int32Array(liens.length)
  const to = new Int32Array(liens.length)
  const seen = new Set<number>()
  for (let index = 0; index < liens.length; index++) {
    const lien = liens[index]!
    from[index] = outline.positionDe(lien.predecesseurId) ?? -1
    to[index] = outline.positionDe(lien.successeurId) ?? -1
    const erreur = linkFault(outline, lien, from[index]!, to[index]!, seen)
    if (erreur) return refusal(erreur)
  }
  return { ok: true, reseau: layOut(outline, liens, from, to) }
}

/**
 * Why a planning refuses a link between two positions, -1 standing for a missing task; `seen` holds the pairs linked
 * before and takes this one.
 */
export function linkFault(
  { taches, derniere }: OutlinePositions,
  { type, decalagePct }: TaskLink,
  from: number,
  to: number,
  seen: Set<number>,
): string | null {
  if (from < 0 || to < 0) return "Un lien vise une tâche qui n’existe plus."
  const name = (position: number) => quoted(taches[position]!.nom)
  if (from === to) return `${name(from)} ne peut pas se précéder elle-même.`

  const pairs = seen.size
  if (seen.add(from * taches.length + to).size === pairs) {
    return `${name(from)} est liée deux fois à ${name(to)}.`
  }
  if (from < to ? to <= derniere[from]! : from <= derniere[to]!) {
    return `${name(from)} et ${name(to)} : une tâche ne se lie pas à sa tâche récapitulative.`
  }
  if (derniere[from]! > from && !precedesByItsFinish(type)) {
    return `${name(from)} est une tâche récapitulative : elle ne précède que par sa fin (Fin-Début ou Fin-Fin), pas par un lien ${LINK_TYPES[type].court}.`
  }
  if (derniere[to]! > to && !drivesAStart(type)) {
    return `${name(to)} est une tâche récapitulative : elle ne succède que par son début (Fin-Début ou Début-Début), pas par un lien ${LINK_TYPES[type].court}.`
  }
  if (derniere[from]! > from && Number.isFinite(decalagePct)) {
    return `${name(from)} est une tâche récapitulative : un décalage en % se compte sur la durée d'une tâche simple.`
  }
  return null
}

export function precedesByItsFinish(type: LinkType): boolean {
  return type === "FD" || type === "FF"
}

export function drivesAStart(type: LinkType): boolean {
  return type === "FD" || type === "DD"
}

/** `from` and `to` hold the positions of each link's tasks. */
function layOut(
  outline: OutlinePositions,
  liens: readonly TaskLink[],
  from: Int32Array,
  to: Int32Array,
): LinkNetwork {
  const { taches, parent, derniere } = outline
  const count = taches.length
  const finDe = new Int32Array(count)
  let noeuds = count
  for (let position = 0; position < count; position++) {
    finDe[position] = derniere[position]! > position ? noeuds++ : position
  }

  const most = from.length + 2 * count
  const premiere = new Int32Array(noeuds).fill(-1)
  const suivante = new Int32Array(most)
  const vers = new Int32Array(most)
  const lien = new Int32Array(most).fill(-1)
  const nature = new Uint8Array(most).fill(LEAVES_END)
  const decalage = new Float64Array(most)
  const entrees = new Int32Array(noeuds)
  let edges = 0
  const connect = (start: number, end: number) => {
    vers[edges] = end
    suivante[edges] = premiere[start]!
    premiere[start] = edges++
    entrees[end]!++
  }

  // Only the summaries that a link reaches, and what they hold, need their edges.
  const entered = new Uint8Array(count)
  const left = new Uint8Array(count)
  for (let link = 0; link < liens.length; link++) {
    const { type, decalage: days, decalagePct } = liens[link]!
    const isPercent = Number.isFinite(decalagePct)
    lien[edges] = link
    nature[edges] =
      (precedesByItsFinish(type) ? LEAVES_END : 0) |
      (drivesAStart(type) ? 0 : DRIVES_END) |
      (isPercent ? PERCENT_LAG : 0)
    decalage[edges] = isPercent ? decalagePct! : Number.isFinite(days) ? Math.trunc(days) : 0
    connect(finDe[from[link]!]!, to[link]!)
    left[from[link]!] = 1
    entered[to[link]!] = 1
  }
  for (let position = 0; position < count; position++) {
    const above = parent[position]!
    if (above < 0) continue
    if (entered[above]) {
      connect(above, position)
      entered[position] = 1
    }
    if (left[above]) {
      connect(finDe[position]!, finDe[above]!)
      left[position] = 1
    }
  }
  return { ...outline, noeuds, finDe, premiere, suivante, vers, lien, nature, decalage, entrees }
}

/** The nodes in an order that follows every edge; a loop of links has none. */
export function scheduleOrder(network: LinkNetwork): { ok: true; ordre: Int32Array } | Refusal {
  const { noeuds, premiere, suivante, vers, taches, derniere } = network
  const waitingFor = network.entrees.slice()
  const ordre = new Int32Array(noeuds)
  let ready = 0
  for (let node = 0; node < noeuds; node++) if (waitingFor[node] === 0) ordre[ready++] = node
  for (let taken = 0; taken < ready; taken++) {
    for (let edge = premiere[ordre[taken]!]!; edge >= 0; edge = suivante[edge]!) {
      if (--waitingFor[vers[edge]!]! === 0) ordre[ready++] = vers[edge]!
    }
  }
  if (ready === noeuds) return { ok: true, ordre }
  const stuck = taches.filter((_, position) => derniere[position] === position && waitingFor[position]! > 0)
  const names = someQuoted(
    stuck.map((tache) => tache.nom),
    4,
  )
  return refusal(`Les liens forment une boucle : ${names} s’attendent les unes les autres.`)
}

function refusal(erreur: string): Refusal {
  return { ok: false, erreur }
}
