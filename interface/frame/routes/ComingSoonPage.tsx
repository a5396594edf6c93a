import { Hammer } from "lucide-react"
import { Link } from "react-router"
import { Notice } from "../layout/Notice.tsx"

/** Stands at the address of a page that is not built yet, and says so. */
export function ComingSoonPage({ title }: { title: string }) {
  return (
    <Notice>
      <Hammer aria-hidden size={28} strokeWidth={1.5} />
      <h1>{title}</h1>
      <p>Bientôt. Cet écran n’est pas encore construit ; vos projets et leurs données sont bien là.</p>
      <Link to="/projets">Voir mes projets</Link>
    </Notice>
  )
}
