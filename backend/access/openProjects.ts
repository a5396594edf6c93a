import type { Call } from "#backend/http/route.ts"
import { type Project, projects } from "#backend/projects/projectTable.ts"
import type { Stored } from "#backend/storage/recordTable.ts"
import { type Gesture, refusalOf } from "./projectRights.ts"

/** The projects on which the user may do this: a list across projects is made from them. */
export function openProjects(
  { records, rightsOn }: Pick<Call, "records" | "rightsOn">,
  gesture: Gesture,
): Stored<Project>[] {
  return records.list(projects).filter((project) => !refusalOf(rightsOn(project), gesture))
}
