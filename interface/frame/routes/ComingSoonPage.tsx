import { Hammer } from "lucide-react"
import { Link } from "react-router"
import { useActiveProject } from "#interface/foundation/projects/activeProject.ts"
import { Notice } from "../layout/Notice.tsx"

/** Stands at the address of a page that is not built yet, says so, and leads on to what the project has already. */
export function ComingSoonPage({ title }: { title: string }) {
  const projectId = useActiveProject()
  return (
    <Notice>
      <Hammer aria-hidden size={28} strokeWidth={1.5} />
      <h1>{title}</h1>
      <p>Bientôt. Cet écran n’est pas encore construit ; vos projets et leurs données sont bien là.</p>
      {projectId ? (
        <Link to={`/projet/${encodeURIComponent(projectId)}`}>Ouvrir les discussions du projet</Link>
      ) : (
        <Link to="/projets">Voir mes projets</Link>
      )}
    </Notice>
  )
}
