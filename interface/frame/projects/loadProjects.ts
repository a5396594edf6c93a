import type { MoexProject, Operation } from "#common/projects/project.ts"
import { authFetch } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"
import { fetchAllPages } from "#interface/foundation/access/fetchAllPages.ts"
import { errorText, jsonOrThrow } from "#interface/foundation/access/httpErrors.ts"
import { mergeProjects, type ProjectList } from "./projectList.ts"

const PAGE_SIZE = 200

class IncompleteListError extends Error {}

export async function loadProjects(): Promise<ProjectList> {
  const [conversationProjects, operations] = await Promise.all([
    readConversationProjects(),
    fetchAllPages<Operation>("/api/operation", "operations"),
  ])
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
    const page = Array.isArray(body) ? body : (body.data ?? [])
    projects.push(...page)
    if (page.length === 0 || response.headers.get("X-Has-More") !== "true") return projects
  }
}
