import { Hono } from "hono"
import { moduleForApiPath } from "#common/rights/moduleForApiPath.ts"
import type { Family } from "#backend/family.ts"
import type { User } from "#backend/identity/user.ts"
import { answerCall, type Ground } from "./answerCall.ts"
import { explain, Refusal } from "./refusal.ts"
import type { Route } from "./route.ts"

export type FamilyRouter = Hono<{ Bindings: User }>

/** Finds who answers an address. A family is loaded at the first call to it, so that the start waits for none. */
export type FindRouter = (pathname: string) => Promise<FamilyRouter>

export function createFindRouter(families: Family[], ground: Ground): FindRouter {
  const loaded = new Map<Family, Promise<FamilyRouter>>()
  return async (pathname) => {
    const family = familyFor(pathname, families)
    if (!family) throw new Refusal(404)
    let router = loaded.get(family)
    if (!router) loaded.set(family, (router = loadFamily(family, families, ground)))
    return router
  }
}

/** The family whose longest address fits the path: one of three segments wins over one of two. */
export function familyFor(pathname: string, families: Family[]): Family | undefined {
  const segments = pathname.split("/")
  const lengthIn = ({ paths }: Family): number => {
    const fitting = paths
      .map((path) => path.split("/"))
      .filter((path) => path.every((segment, index) => segment === "*" || segment === segments[index]))
    return Math.max(0, ...fitting.map((path) => path.length))
  }
  const best = Math.max(...families.map(lengthIn))
  return best === 0 ? undefined : families.find((family) => lengthIn(family) === best)
}

async function loadFamily(family: Family, families: Family[], ground: Ground): Promise<FamilyRouter> {
  const { routes } = await family.routes()
  const router: FamilyRouter = new Hono()
  router.onError(explain)
  router.notFound(() => new Refusal(404).toResponse())
  for (const route of routes.toSorted(byWordsFirst)) {
    checkDeclaration(route, family, families)
    router.on(route.method, route.path, ({ req, env }) =>
      answerCall(ground, route, req.raw, req.param(), env),
    )
  }
  return router
}

/** The router takes the first route that fits: `/api/cr/start` must come before `/api/cr/:id`. */
function byWordsFirst(one: Route, other: Route): number {
  const rank = ({ path }: Route) => path.replaceAll(":", "\uffff")
  return rank(one) < rank(other) ? -1 : 1
}

/** Finds the mistakes that would show as a missing address or, worse, as rights that nobody asks for. */
function checkDeclaration(route: Route, family: Family, families: Family[]): void {
  const name = `${route.method} ${route.path}`
  if (familyFor(route.path, families) !== family)
    throw new Error(`${name} is not among the paths of ${family.name}.`)
  const isNamed = (record: string) => `${route.path}/`.includes(`/:${record}/`)
  if (route.owner && !isNamed(route.owner.name)) throw new Error(`${name} names no ${route.owner.name}.`)
  const hasProject = isNamed("operation") || route.owner || route.project !== undefined
  if (moduleForApiPath(route.path) && !hasProject) throw new Error(`${name} must say whose rights decide.`)
}
