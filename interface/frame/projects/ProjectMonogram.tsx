import clsx from "clsx"
import { Building2 } from "lucide-react"

function projectMonogram(name: string): string {
  return [...name.trim()].slice(0, 2).join("").toUpperCase()
}

/** The first letters of a project, to find it again at a glance; the one at hand stands out. */
export function ProjectMonogram({ name, isCurrent = false }: { name?: string; isCurrent?: boolean }) {
  return (
    <span className={clsx("project-monogram", isCurrent && "project-monogram-current")} aria-hidden>
      {name ? projectMonogram(name) : <Building2 size={16} strokeWidth={1.75} />}
    </span>
  )
}
