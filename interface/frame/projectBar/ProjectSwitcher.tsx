/*
 * Shows the current project on a button that opens the dialog for choosing another. The id is
 * looked up in the given list, and the label, the monogram and the recent project to remember all
 * follow from that lookup. The dialog is mounted only while open, so each opening begins with an
 * empty search.
 */
import { ChevronsUpDown } from "lucide-react"
import { useEffect, useRef, useState } from "react"
import { rememberRecentProject } from "#interface/foundation/projects/recentProjects.ts"
import type { ProjectListEntry } from "../projects/projectList.ts"
import { ProjectMonogram } from "../projects/ProjectMonogram.tsx"
import { SwitcherDialog } from "./SwitcherDialog.tsx"

export interface ProjectSwitcherProps {
  projets: readonly ProjectListEntry[]
  /** The project on screen. */
  id: string | null
  /** Offers every project at once. */
  tous: boolean
  /** What to read when no project is chosen. */
  sansProjet: string
  /** An empty id stands for every project. */
  choisir(id: string): void
}

export function ProjectSwitcher(props: ProjectSwitcherProps) {
  const { projets, id, tous, sansProjet } = props
  const [isOpen, setOpen] = useState(false)
  const trigger = useRef<HTMLButtonElement>(null)
  const project = projets.find((candidate) => candidate.id === id)
  // A listed project gives its name, and an id missing from the list gives "Projet indisponible".
  // With a null id, tous decides between "Tous les projets" and the text in sansProjet.
  const label = project?.name ?? (id ? "Projet indisponible" : tous ? "Tous les projets" : sansProjet)

  // Only a project found in the list is remembered, so an archived or mistyped id does not enter
  // the recent ones.
  useEffect(() => {
    if (project) rememberRecentProject(project.id)
  }, [project])

  return (
    <>
      <button
        ref={trigger}
        type="button"
        className="project-switcher"
        aria-label={`Changer de projet : ${label}`}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        data-testid="projet-global"
        data-projet-actif={id ?? ""}
        onClick={() => setOpen(true)}
      >
        <ProjectMonogram name={project?.name} isCurrent={project !== undefined} />
        <span className="project-switcher-text">
          <strong>{label}</strong>
          <small>{id ? "Projet actif" : "Espace de travail"} · Changer de projet</small>
        </span>
        <ChevronsUpDown aria-hidden size={16} strokeWidth={1.75} />
      </button>
      {isOpen && <SwitcherDialog {...props} trigger={trigger} close={() => setOpen(false)} />}
    </>
  )
}
