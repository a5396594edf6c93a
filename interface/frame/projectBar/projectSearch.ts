/*
 * Groups projects under titles for the switcher and drops the groups left empty, so an empty
 * result means there is nothing to list.
 */
import { foldAccents } from "#common/texts/foldAccents.ts"
import type { ProjectListEntry } from "../projects/projectList.ts"

export interface ProjectSection {
  titre: string
  projets: ProjectListEntry[]
}

/** What the switcher lists: the matches of a search, else the recent projects before all the others. */
export function switcherSections(
  projets: readonly ProjectListEntry[],
  recents: readonly string[],
  search: string,
): ProjectSection[] {
  const wanted = foldAccents(search.trim())
  // "Récents" follows the order of recents, and an id that is not listed adds nothing. With
  // recents "5" and "x" and projects 12 and 5, the first section holds 5 and the second 12.
  const sections = wanted
    ? [
        {
          titre: "Résultats",
          projets: projets.filter(({ name, address }) =>
            foldAccents(`${name} ${address ?? ""}`).includes(wanted),
          ),
        },
      ]
    : [
        {
          titre: "Récents",
          projets: recents.flatMap((id) => projets.filter((project) => project.id === id)),
        },
        { titre: "Tous les projets", projets: projets.filter(({ id }) => !recents.includes(id)) },
      ]
  return sections.filter((section) => section.projets.length > 0)
}
