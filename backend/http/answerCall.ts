/*
 * Turns a request whose route is already found into a response. The body is read and checked
 * first, then the record named by the address is found, because the project whose rights decide
 * may be known from that record alone. All of it gathers in one `call` object, which the route's
 * own function receives once the rights are granted. Anything thrown on the way passes to the
 * caller.
 */
import { moduleForApiPath } from "#common/rights/moduleForApiPath.ts"
import { requireRights, rightsOn } from "#backend/access/projectRights.ts"
import type { User } from "#backend/identity/user.ts"
import { projects } from "#backend/projects/projectTable.ts"
import type { Services } from "#backend/services.ts"
import type { CreationKey, Creations } from "#backend/storage/creations.ts"
import type { Database } from "#backend/storage/database.ts"
import { Records } from "#backend/storage/records.ts"
import type { AnyTable, Stored } from "#backend/storage/recordTable.ts"
import { readBody } from "./readBody.ts"
import type { Answer, Call, Route } from "./route.ts"
import { validate } from "./validation.ts"

/** A document of 15 MiB in Base64, with room for the fields beside it. */
const DEFAULT_MAX_BYTES = 32 * 1024 * 1024

export interface Ground {
  database: Database
  creations: Creations
  services: Services
}

/** Answers one call of a known user to one route: its shape, then the rights, then the work. */
export async function answerCall(
  ground: Ground,
  route: Route,
  request: Request,
  params: Record<string, string>,
  user: User,
): Promise<Response> {
  const { pathname, searchParams } = new URL(request.url)
  const isRead = route.method === "GET"
  const fields = isRead
    ? {}
    : await readBody(request, route.maxBytes ?? DEFAULT_MAX_BYTES, ground.services.files)
  const records = new Records(ground.database, user.tenant, ground.services.now)
  const call = {
    ...ground.services,
    user,
    params,
    records,
    request,
    body: route.body && validate(route.body, fields),
    query: route.query && validate(route.query, Object.fromEntries(searchParams)),
    owner: route.owner && findOwner(route.owner, params, records),
    rightsOn: (project) => rightsOn(records, user, project),
  } as Call
  // Without a project, as with `project: null`, no rights are required here.
  const projectId = projectOf(route, call, params)
  if (projectId != null) {
    call.project = records.get(projects, projectId)
    requireRights(call.rightsOn(call.project), {
      // Of the declared address: a letter of the called one may be written in another way.
      module: moduleForApiPath(route.path),
      changes: !isRead && !route.onlyReads,
      permission: route.permission,
    })
  }
  // Taken from the raw fields, since a route's schema need not declare it and zod drops undeclared
  // keys.
  const clientKey = (fields as { clientKey?: unknown } | null)?.clientKey
  const answer = await perform(
    ground,
    route,
    call,
    typeof clientKey === "string"
      ? { user, address: pathname, clientKey, project: projectId ?? null }
      : undefined,
  )
  return answer instanceof Response ? answer : Response.json(answer)
}

/**
 * Parameters bear the name of their table: for `/api/operation/:operation/journal/notes/:note`,
 * `params.note` is the id and `params.operation` the project it must belong to.
 */
function findOwner(table: AnyTable, params: Record<string, string>, records: Records): Stored<object> {
  const parent = table.parent && params[table.parent.name]
  return records.get(table, params[table.name]!, { project: params.operation, parent })
}

/**
 * A declared `project` comes first, even when null, then the project of the owner, then the one in
 * the address.
 */
function projectOf(route: Route, call: Call, params: Record<string, string>): string | null | undefined {
  if (route.project !== undefined) return route.project?.(call)
  if (route.owner) return (call.owner as Partial<Call["project"]>).projectId
  return params.operation
}

async function perform(
  { database, creations }: Ground,
  route: Route,
  call: Call,
  creation: CreationKey | undefined,
): Promise<object> {
  // The key is recorded in the same transaction as the work, so a refusal undoes both and the key
  // can serve again.
  const end = (work: () => Answer): object => {
    const answer = () => work() ?? DONE
    if (route.method === "GET") return answer()
    return database.transaction(() => (creation ? creations.once(creation, answer) : answer()))
  }
  if (route.answer) return end(() => route.answer!(call))
  // The wait stays outside the transaction; a function that it returns does its writing inside.
  const work = async () => {
    const last = await route.answerLater!(call)
    return end(typeof last === "function" ? last : () => last)
  }
  // Calls that overlap with the same key take turns.
  return creation ? creations.oneAtATime(creation, work) : work()
}

/** Every success carries JSON. */
const DONE = { ok: true }
