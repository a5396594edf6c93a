import { moduleForApiPath } from "#common/rights/moduleForApiPath.ts"
import { requireRights, rightsOn } from "#backend/access/projectRights.ts"
import type { User } from "#backend/identity/user.ts"
import { projects } from "#backend/projects/projectTable.ts"
import type { Services } from "#backend/services.ts"
import type { CreationKey, Creations } from "#backend/storage/creations.ts"
import type { Database } from "#backend/storage/database.ts"
import { Records } from "#backend/storage/records.ts"
import { readBody } from "./readBody.ts"
import type { Call, Route } from "./route.ts"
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
  const fields = isRead ? {} : await readBody(request, route.maxBytes ?? DEFAULT_MAX_BYTES)
  const records = new Records(ground.database, user.tenant, ground.services.now)
  const call = {
    ...ground.services,
    user,
    params,
    records,
    request,
    body: route.body && validate(route.body, fields),
    query: route.query && validate(route.query, Object.fromEntries(searchParams)),
    owner: route.owner && records.get(route.owner, subjectOf(route, params)),
    rightsOn: (project) => rightsOn(records, user, project),
  } as Call
  const projectId = projectOf(route, call)
  if (projectId != null) {
    call.project = records.get(projects, projectId)
    requireRights(call.rightsOn(call.project), {
      module: moduleForApiPath(pathname),
      changes: !isRead && !route.onlyReads,
      permission: route.permission,
    })
  }
  const clientKey = (fields as { clientKey?: unknown } | null)?.clientKey
  const answer = await perform(
    ground,
    route,
    call,
    typeof clientKey === "string"
      ? { user, address: pathname, clientKey, project: projectId ?? null }
      : undefined,
  )
  if (!isRead) ground.services.files.removeReleased()
  return answer instanceof Response ? answer : Response.json(answer)
}

function projectOf(route: Route, call: Call): string | null | undefined {
  if (route.project !== undefined) return route.project?.(call)
  if (route.owner) return (call.owner as Partial<Call["project"]>).projectId
  return isAboutProject(route) ? subjectOf(route, call.params) : null
}

export function isAboutProject({ path }: Route): boolean {
  return path.startsWith("/api/operation/:")
}

/** The first parameter of an address says what it is about. */
function subjectOf({ path }: Route, params: Record<string, string>): string {
  return params[/:(\w+)/.exec(path)![1]!]!
}

function perform(
  { database, creations }: Ground,
  route: Route,
  call: Call,
  creation: CreationKey | undefined,
): unknown {
  if (route.answerLater) {
    const work = async () => (await route.answerLater!(call)) ?? DONE
    return creation ? creations.onceLater(creation, work) : work()
  }
  const work = () => route.answer!(call) ?? DONE
  if (route.method === "GET") return work()
  return database.transaction(() => (creation ? creations.once(creation, work) : work()))
}

/** Every success carries JSON. */
const DONE = { ok: true }
