import type { LocalConversation } from "../conversations/localConversations.ts"
import { conversationProjectId } from "../conversations/localConversations.ts"

/** Which of the user's projects are at work and which are put away, as known at `lu`. */
export interface ProjectSets {
  actifs: ReadonlySet<string>
  archives: ReadonlySet<string>
  /** When their reading began, in milliseconds. */
  lu: number
}

const FRESH_MS = 60_000

export interface ProjectSetsCache {
  /** The sets, read again when a minute old; the last known ones when the backend cannot be read. */
  read(): Promise<ProjectSets | undefined>
  drop(): void
}

export function createProjectSetsCache(
  fetchProjects: (query: string) => Promise<Response>,
  now: () => number = Date.now,
): ProjectSetsCache {
  let known: ProjectSets | undefined
  let reading: Promise<ProjectSets | undefined> | undefined

  async function readSets(): Promise<ProjectSets> {
    const lu = now()
    const [actifs, archives] = await Promise.all([
      readProjectIds(fetchProjects, {}),
      readProjectIds(fetchProjects, { archived: "1" }),
    ])
    return { actifs, archives, lu }
  }

  return {
    read() {
      if (known && now() - known.lu < FRESH_MS) return Promise.resolve(known)
      if (reading) return reading
      const current = readSets()
        .catch(() => known)
        .then((sets) => {
          if (reading !== current) return sets
          reading = undefined
          known = sets
          return sets
        })
      reading = current
      return current
    },
    // A reading under way tells what was before: whoever asks next needs another.
    drop() {
      known = undefined
      reading = undefined
    },
  }
}

async function readProjectIds(
  fetchProjects: (query: string) => Promise<Response>,
  filter: Record<string, string>,
): Promise<Set<string>> {
  const ids = new Set<string>()
  for (let offset = 0; ;) {
    const query = new URLSearchParams(offset > 0 ? { ...filter, offset: String(offset) } : filter)
    const response = await fetchProjects(query.size > 0 ? `?${query}` : "")
    if (!response.ok) throw new Error(`projets ${response.status}`)
    const body = (await response.json()) as { id?: unknown }[] | { data?: { id?: unknown }[] }
    const page = (Array.isArray(body) ? body : body.data) ?? []
    for (const { id } of page) if (typeof id === "string") ids.add(id)
    if (page.length === 0 || response.headers.get("X-Has-More") !== "true") return ids
    offset += page.length
  }
}

/** Leaves out the conversations of projects put away or gone, as far as the sets can tell. */
export function visibleConversations(
  conversations: readonly LocalConversation[],
  sets: ProjectSets | undefined,
): LocalConversation[] {
  return conversations.filter((conversation) => {
    const projectId = conversationProjectId(conversation)
    if (!sets || !projectId || sets.actifs.has(projectId)) return true
    // Its project may be younger than the sets.
    return !sets.archives.has(projectId) && (conversation.createTime ?? 0) > sets.lu
  })
}
