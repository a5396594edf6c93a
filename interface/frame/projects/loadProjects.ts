/*
 * Reads the user's conversation projects and site operations side by side and merges them into one
 * list. A reading can be started ahead and is held in a module variable, where loadProjects takes
 * it if it was made for the user it is asked about, and reads afresh otherwise. The list comes
 * whole or not at all: a failed request or incomplete operations reject the reading, and
 * loadFailureText turns that error into the sentence shown.
 */
import type { MoexProject, Operation } from "#common/projects/project.ts"
import { authFetch } from "#interface/foundation/access/authFetch.ts"
import { hostedAuthModule } from "#interface/foundation/access/hostedAuth.ts"
import { localOwner } from "#interface/foundation/authentication/localOwner.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"
import { fetchAllPages } from "#interface/foundation/access/fetchAllPages.ts"
import { errorText, jsonOrThrow } from "#interface/foundation/access/httpErrors.ts"
import { mergeProjects, type ProjectList } from "./projectList.ts"

const PAGE_SIZE = 200

/**
 * A class of its own lets loadFailureText tell a list cut short from a request that failed.
 */
class IncompleteListError extends Error {}

let ahead: Promise<{ userId: string; list: ProjectList } | null> | null = null

/** Asks for the user's list while the page is still being put together. The first one to need the list takes it. */
export function readProjectsAhead(): void {
  // Whoever needs the list asks again, and tells what is wrong.
  ahead = readForUserOfPage().catch(() => null)
}

async function readForUserOfPage() {
  const user = hostedAuthModule.isHostedAuthConfigured()
    ? // A call without a token would tell of a session that has expired.
      (await hostedAuthModule.accessTokenOrNull()) && (await hostedAuthModule.currentUser())
    : await localOwner()
  return user ? { userId: user.id, list: await readProjects() } : null
}

export async function loadProjects(userId: string): Promise<ProjectList> {
  const early = await ahead
  // Dropped once awaited, so that a later reload asks the backend again instead of getting the
  // early list back.
  ahead = null
  // `early` is null when nothing was started ahead, nobody was signed in or the early reading
  // failed; each of these leads to a fresh reading, whose error reaches the caller.
  return early?.userId === userId ? early.list : readProjects()
}

async function readProjects(): Promise<ProjectList> {
  const [conversationProjects, operations] = await Promise.all([
    readConversationProjects(),
    fetchAllPages<Operation>("/api/operation", "operations"),
  ])
  // A partial list must not pass for a whole one: a project missing from it would look archived,
  // and the window would be moved to another.
  if (!operations.complet) throw new IncompleteListError()
  return mergeProjects(conversationProjects, operations.items)
}

export function loadFailureText(error: unknown): string {
  return error instanceof IncompleteListError
    ? "La liste des projets est incomplète. Réessayez."
    : errorText(error, "charger vos projets")
}

async function readConversationProjects(): Promise<MoexProject[]> {
  const projects: MoexProject[] = []
  for (let offset = 0; ; offset += PAGE_SIZE) {
    const response = await authFetch(
      `${backendBaseUrl}/api/moex/projects?limit=${PAGE_SIZE}&offset=${offset}`,
    )
    const body = await jsonOrThrow<MoexProject[] | { data?: MoexProject[] }>(response)
    // The answer is either a bare array or an object with `data`; without `data` it counts as an
    // empty page, which ends the loop.
    const page = Array.isArray(body) ? body : (body.data ?? [])
    projects.push(...page)
    // The empty page is a second way out, so a header that stays at "true" cannot keep the loop
    // going.
    if (page.length === 0 || response.headers.get("X-Has-More") !== "true") return projects
  }
}
