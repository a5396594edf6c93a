/*
 * Puts the same small diary toolbar under three projects, each wrapped in its own rights scope.
 * The toolbar neither receives the project nor reads a right, so what differs between the cards
 * comes from the scope around it. Its one working button posts a note and reports a refusal as a
 * notice.
 */
import { useState } from "react"
import { authFetch } from "../../access/authFetch.ts"
import { backendBaseUrl } from "../../access/backendBaseUrl.ts"
import { errorText, jsonOrThrow } from "../../access/httpErrors.ts"
import { ModuleRightsScope } from "../../rights/ModuleRightsScope.tsx"
import { useNotice } from "../useNotice.tsx"
import { answerExampleRights } from "./exampleRights.ts"

// Runs once, when the module is first imported, so before any scope below is rendered. KitExamples
// imports this module directly, so it runs whichever part is open.
answerExampleRights()

/**
 * Each key is passed as the operationId of the scope and reused as its test id; the value is only
 * the card's title.
 */
const PROJECTS = {
  "exemple-lecture": "Module en lecture seule",
  "exemple-archive": "Projet archivé",
  "exemple-sans-diffusion": "Édition, sans le droit de diffuser",
}

export function RightsExample() {
  return (
    <div className="inner">
      {Object.entries(PROJECTS).map(([project, titre]) => (
        <section key={project} className="card">
          <h2 className="card-t">{titre}</h2>
          <ModuleRightsScope module="journal" operationId={project} testid={project}>
            <DiaryExample />
          </ModuleRightsScope>
        </section>
      ))}
    </div>
  )
}

function DiaryExample() {
  const { dire, avis } = useNotice()
  const [isBusy, setBusy] = useState(false)
  const write = async () => {
    // Disables the button while the call is out, so a second click cannot post twice.
    setBusy(true)
    const answer = await authFetch(`${backendBaseUrl}/api/journal/notes`, { method: "POST" })
    // An error thrown for the answer becomes a notice; a successful one stays silent.
    await jsonOrThrow(answer).catch((error) => dire(errorText(error, "ajouter la note")))
    // Reached after a refusal too, because the catch above has already absorbed the error.
    setBusy(false)
  }
  return (
    <div className="toolbar" style={{ padding: "16px 0 4px" }}>
      <div className="tools-l">
        <input type="search" className="fld field" placeholder="Rechercher dans le journal" />
        <input className="fld field" placeholder="Nouvelle note" aria-label="Note" />
      </div>
      <div className="tools-r">
        <button type="button" className="btn">
          Voir le détail
        </button>
        <button type="button" className="btn">
          Diffuser le PV
        </button>
        <button type="button" className="btn primary" disabled={isBusy} onClick={() => void write()}>
          Ajouter la note
        </button>
      </div>
      {avis}
    </div>
  )
}
