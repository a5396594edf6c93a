/*
 * Turns the project list and a search text into the ordered list of cards, without reordering the
 * array it is given.
 */
import type { ProjectListEntry } from "../projects/projectList.ts"

function lastChange({ updatedAt, createdAt }: ProjectListEntry): number {
  // An unreadable date parses to NaN and becomes -Infinity, which sorts last; two of them subtract
  // to NaN, which the sort's "|| 0" turns into a tie.
  return Date.parse(updatedAt || createdAt) || -Infinity
}

/** The projects to show as cards, the last changed first. */
export function projectCards(projets: readonly ProjectListEntry[], search: string): ProjectListEntry[] {
  const wanted = search.trim().toLocaleLowerCase("fr")
  return projets
    .filter(({ name, address }) => `${name} ${address ?? ""}`.toLocaleLowerCase("fr").includes(wanted))
    .map((project) => ({ project, changed: lastChange(project) }))
    .sort((one, other) => other.changed - one.changed || 0)
    .map(({ project }) => project)
}
