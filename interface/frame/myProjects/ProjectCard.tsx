/*
 * Draws one project as a single button whose click hands its id to the caller's open; an empty or
 * null address or phase gives way to a French label, and a null address leaves the place without a
 * tooltip.
 */
import type { ProjectListEntry } from "../projects/projectList.ts"
import { ProjectMonogram } from "../projects/ProjectMonogram.tsx"

interface ProjectCardProps {
  project: ProjectListEntry
  open(id: string): void
}

export function ProjectCard({ project: { id, name, address, phase }, open }: ProjectCardProps) {
  return (
    <button type="button" className="project-card project-tile" data-projet={id} onClick={() => open(id)}>
      <ProjectMonogram name={name} />
      <span className="project-card-text">
        <strong title={name}>{name}</strong>
        <span className="project-card-place" title={address ?? undefined}>
          {address || "Espace projet"}
        </span>
        <span className="project-card-phase">{phase || "Ouvrir le projet"}</span>
      </span>
    </button>
  )
}
