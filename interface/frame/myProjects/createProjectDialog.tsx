/*
 * Opens a dialog in a React root of its own, sends the trimmed name to the backend and hands the
 * project it answers with to the caller. The root sits in a div added to the body, so the dialog
 * sees no context from the page that opened it. On success the dialog is taken down before the
 * caller hears of the project; on a failed request it stays open with the typed name and a
 * message.
 */
import { useState, type FormEvent } from "react"
import { createRoot } from "react-dom/client"
import type { MoexProject } from "#common/projects/project.ts"
import { authFetch } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"
import { jsonOrThrow } from "#interface/foundation/access/httpErrors.ts"
import { FrameDialog } from "../dialogs/FrameDialog.tsx"

const SHORTEST_NAME = 2

async function createProject(name: string): Promise<MoexProject> {
  const response = await authFetch(`${backendBaseUrl}/api/moex/projects`, {
    method: "POST",
    headers: { "content-type": "application/json" },
    body: JSON.stringify({ name }),
  })
  return jsonOrThrow<MoexProject>(response)
}

/** Asks for the name of a new project, over whatever is on screen, until it is created or given up. */
export function createProjectDialog(created: (project: MoexProject) => void): void {
  const container = document.body.appendChild(document.createElement("div"))
  const root = createRoot(container)
  // Unmounting comes first, so that React runs the dialog's cleanups while its container is still
  // in the document.
  const close = () => {
    root.unmount()
    container.remove()
  }
  root.render(
    <CreateProjectDialog
      close={close}
      created={(project) => {
        close()
        created(project)
      }}
    />,
  )
}

interface CreateProjectDialogProps {
  close(): void
  created(project: MoexProject): void
}

function CreateProjectDialog({ close, created }: CreateProjectDialogProps) {
  const [name, setName] = useState("")
  const [message, setMessage] = useState("")
  const [isSending, setSending] = useState(false)

  async function submit(event: FormEvent) {
    event.preventDefault()
    if (isSending) return
    const asked = name.trim()
    // The length counts after trimming: " a " becomes "a", of length 1, and is refused without a
    // request.
    if (asked.length < SHORTEST_NAME) return setMessage("Donnez un nom d’au moins deux caractères.")
    setSending(true)
    setMessage("")
    try {
      created(await createProject(asked))
    } catch {
      setMessage("Le projet n’a pas pu être créé. Réessayez.")
      // Only a failure needs this reset: after a success, close has already unmounted the form.
      setSending(false)
    }
  }

  // While a request is under way isSending short-circuits the frame's close, and Annuler is
  // disabled too, so the dialog is still there to report a failure.
  return (
    <FrameDialog titre="Nouveau projet" close={() => isSending || close()}>
      <form onSubmit={submit}>
        <input
          type="text"
          className="frame-field"
          aria-label="Nom du projet"
          placeholder="Nom du projet"
          maxLength={120}
          value={name}
          onChange={(event) => setName(event.target.value)}
        />
        <p role="alert" className="frame-dialog-message">
          {message}
        </p>
        <div className="frame-dialog-actions">
          <button type="button" className="frame-button" disabled={isSending} onClick={close}>
            Annuler
          </button>
          <button type="submit" className="frame-button frame-button-primary" disabled={isSending}>
            Créer
          </button>
        </div>
      </form>
    </FrameDialog>
  )
}
