import type { MoexProject, Operation } from "#common/projects/project.ts"

/** A project of the user's list: what the assistant works on, or the site sheet alone when there is nothing else. */
export interface ProjectListEntry {
  id: string
  name: string
  address: string | null
  /** Empty for a project that is known by its site sheet only. */
  createdAt: string
  phase?: string | null
  updatedAt?: string
  operationSeule?: true
}

export interface ProjectList {
  projets: ProjectListEntry[]
  operations: Operation[]
}

export function mergeProjects(conversationProjects: MoexProject[], operations: Operation[]): ProjectList {
  // A project created while the pages were read may stand on two of them.
  const byId = new Map<string, ProjectListEntry>()
  for (const project of conversationProjects) if (!byId.has(project.id)) byId.set(project.id, project)
  for (const { id, nom, localisation } of operations) {
    if (!byId.has(id))
      byId.set(id, { id, name: nom, address: localisation, createdAt: "", operationSeule: true })
  }
  return { projets: [...byId.values()], operations }
}
