/*
 * Renders a notice with two ways on: a link to /operations that carries the project along, and one
 * to the project's own page.
 */
import { Link } from "react-router"
import { Notice } from "../layout/Notice.tsx"
import type { ProjectListEntry } from "../projects/projectList.ts"

/** The modules of a site need its sheet: says so, and leads to it. */
export function MissingSheet({ project: { id, name, address } }: { project: ProjectListEntry }) {
  // Travels in the navigation state rather than in the address, under the key creerDepuisProjet; a
  // null address becomes an empty string.
  const creerDepuisProjet = { id, nom: name, localisation: address ?? "" }
  return (
    <Notice>
      <h1>{name}</h1>
      <p>Renseignez la fiche de ce projet (lots, entreprises, intervenants) pour utiliser ce module.</p>
      <Link className="frame-button frame-button-primary" to="/operations" state={{ creerDepuisProjet }}>
        Renseigner la fiche →
      </Link>
      <Link to={`/projet/${encodeURIComponent(id)}`}>Ouvrir les discussions et les documents du projet</Link>
    </Notice>
  )
}
