import type { PlanningTask, TaskLink } from "../planning.ts"
import { linkFault, linkNetwork, type LinkNetwork } from "./linkNetwork.ts"
import { outlinePositions } from "./outline.ts"

/** Parts the links that these tasks can have from those that would keep the planning from computing. */
export function separateLinks(
  taches: readonly PlanningTask[],
  liens: readonly TaskLink[],
): { gardes: TaskLink[]; ecartes: TaskLink[] } {
  const outline = outlinePositions(taches)
  const positionOf = (id: string) => outline.positionDe(id) ?? -1
  const seen = new Set<number>()
  const possible = liens.filter((lien) => {
    const from = positionOf(lien.predecesseurId)
    return linkFault(outline, lien, from, positionOf(lien.successeurId), seen) === null
  })
  const network = linkNetwork(outline, taches, possible)
  const closing = network.ok ? loopClosingLinks(network.reseau) : new Set<number>()
  const gardes = network.ok ? possible.filter((_, index) => !closing.has(index)) : []
  const kept = new Set(gardes)
  return { gardes, ecartes: liens.filter((lien) => !kept.has(lien)) }
}

const NEW = 0
const ON_PATH = 1
const DONE = 2

/** Follows the links in depth and gives up the last one of the path whenever it comes back to itself. */
function loopClosingLinks({ noeuds, premiere, suivante, vers, lien }: LinkNetwork): Set<number> {
  const closing = new Set<number>()
  const state = new Uint8Array(noeuds)
  const nextEdge = premiere.slice()
  const path: { node: number; entered: number }[] = []
  const enter = (node: number, edge: number) => {
    state[node] = ON_PATH
    path.push({ node, entered: edge })
  }

  const starts = Array.from({ length: noeuds }, (_, node) => node)
  for (const start of starts) {
    if (state[start] === NEW) enter(start, -1)
    while (path.length > 0) {
      const { node } = path.at(-1)!
      const edge = nextEdge[node]!
      if (edge < 0) {
        state[node] = DONE
        path.pop()
        continue
      }
      nextEdge[node] = suivante[edge]!
      if (closing.has(lien[edge]!) || state[vers[edge]!] === DONE) continue
      if (state[vers[edge]!] === NEW) {
        enter(vers[edge]!, edge)
        continue
      }
      // What a summary holds can't be given up: step back to the link that led here, and start there anew later.
      let given = edge
      while (lien[given]! < 0) {
        const left = path.pop()!
        state[left.node] = NEW
        nextEdge[left.node] = premiere[left.node]!
        starts.push(left.node)
        given = left.entered
      }
      closing.add(lien[given]!)
    }
  }
  return closing
}
