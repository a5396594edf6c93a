import { newTask, newTaskId, type PlanningContent, type TaskLink } from "#common/planning/planning.ts"
import { computeSchedule } from "#common/planning/schedule/scheduler.ts"

const ROUNDS = 200
const HEADER = { debutLe: "2025-03-03", chomes: [{ du: "2025-08-04", au: "2025-08-22" }] }

/** The whole schedule of a large planning beside a bare topological pass, and its growth with the tasks. */
export async function measure(): Promise<{ name: string; ratio: number; target: number }[]> {
  const [planning, double] = [buildingSite(5_000), buildingSite(10_000)]
  const [bare, whole, wholeDouble] = fastestTimes([
    () => topologicalPass(planning),
    () => schedule(planning),
    () => schedule(double),
  ])
  return [
    {
      name: "calcul de 5 000 tâches et 7 000 liens / parcours topologique nu",
      ratio: whole! / bare!,
      target: 4,
    },
    { name: "calcul de 10 000 tâches / de 5 000", ratio: wholeDouble! / whole!, target: 2.3 },
  ]
}

function schedule({ taches, liens }: PlanningContent): void {
  const result = computeSchedule(HEADER, taches, liens)
  if (!result.ok) throw new Error(result.erreur)
}

/** The best of many rounds run side by side: what else the machine does only adds to a time. */
function fastestTimes(works: (() => void)[]): number[] {
  const best = works.map(() => Infinity)
  for (let round = 0; round < ROUNDS; round += 1) {
    works.forEach((work, index) => {
      const start = performance.now()
      work()
      best[index] = Math.min(best[index]!, performance.now() - start)
    })
  }
  return best
}

/** The tasks in an order that follows the links, and nothing more. */
function topologicalPass({ taches, liens }: PlanningContent): string[] {
  const followers = new Map<string, string[]>(taches.map(({ id }) => [id, []]))
  const waitingFor = new Map<string, number>()
  for (const { predecesseurId, successeurId } of liens) {
    followers.get(predecesseurId)!.push(successeurId)
    waitingFor.set(successeurId, (waitingFor.get(successeurId) ?? 0) + 1)
  }
  const order = taches.map(({ id }) => id).filter((id) => !waitingFor.has(id))
  for (const id of order) {
    for (const follower of followers.get(id)!) {
      const left = waitingFor.get(follower)! - 1
      waitingFor.set(follower, left)
      if (left === 0) order.push(follower)
    }
  }
  return order
}

/** Summaries of twenty rows, some of them with dates, and 1.4 links a task, as read from the backend. */
function buildingSite(count: number): PlanningContent {
  const random = seededRandom()
  const taches = Array.from({ length: count }, (_, rang) => {
    const isDated = rang % 10 === 3
    return newTask({
      id: newTaskId(),
      rang,
      nom: `Tâche ${rang}`,
      duree: 1 + Math.floor(random() * 10),
      ...(isDated && { contrainte: "DEBUT_AU_PLUS_TOT_LE", contrainteLe: "2025-06-11" }),
      ...(rang % 10 === 7 && { debutReelLe: "2025-03-04", avancement: 30 }),
    })
  })
  taches.forEach((tache, index) => {
    if (index % 20 > 0) tache.parentId = taches[index - (index % 20)]!.id
  })
  const liens = new Map<string, TaskLink>()
  while (liens.size < count * 1.4) {
    const to = 2 + Math.floor(random() * (count - 2))
    const from = Math.max(1, to - 1 - Math.floor(random() * 200))
    if (to % 20 === 0 || from % 20 === 0 || from === to) continue
    liens.set(`${from} ${to}`, {
      predecesseurId: taches[from]!.id,
      successeurId: taches[to]!.id,
      type: random() < 0.7 ? "FD" : "DD",
      decalage: random() < 0.2 ? 2 : 0,
      decalagePct: null,
    })
  }
  return JSON.parse(JSON.stringify({ taches, liens: [...liens.values()] })) as PlanningContent
}

/** The same planning at each run. */
function seededRandom(): () => number {
  let seed = 1
  return () => (seed = (seed * 48_271) % 2_147_483_647) / 2_147_483_647
}
