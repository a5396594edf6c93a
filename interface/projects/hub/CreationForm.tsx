/*
 * Shows the fields of a site sheet and sends them through `createOperation`. The values belong to
 * the parent, which gets each edit through `change` and hands back a new `form`; only the sending
 * state and the error live here. A success ends in `created`, a failure in the alert beside the
 * button.
 */
import { useState, type FormEvent } from "react"
import { TYPOLOGIES, type Typologie } from "#common/projects/project.ts"
import { isNetworkFailure, NETWORK_TEXT } from "#interface/foundation/access/httpErrors.ts"
import { createOperation, type OperationForm } from "./createOperation.ts"
import { TYPOLOGIE_LABELS } from "./typologies.ts"

interface CreationFormProps {
  form: OperationForm
  /**
   * Takes the whole form, not one field: each input spreads the current `form` and replaces its
   * own value.
   */
  change(form: OperationForm): void
  /** The project whose sheet is filled in; none for a new one. */
  projetId: string | undefined
  /** `id` is missing when the backend did not tell it. */
  created(id: string | undefined): void
}

export function CreationForm({ form, change, projetId, created }: CreationFormProps) {
  const [isSending, setSending] = useState(false)
  const [error, setError] = useState("")

  async function submit(event: FormEvent) {
    // Otherwise the browser would submit the form itself and load a page anew.
    event.preventDefault()
    if (isSending) return
    setSending(true)
    setError("")
    try {
      // An empty name or place is refused in `createOperation` before any request, and its
      // sentence reaches the alert like a refusal of the backend.
      created(await createOperation(form, projetId))
    } catch (failure) {
      const message = failure instanceof Error ? failure.message : ""
      // A network failure gets the common sentence, other errors their own message. The last text
      // serves for an empty message or a thrown value that is no `Error`.
      setError(isNetworkFailure(failure) ? NETWORK_TEXT : message || "Échec de la création.")
    } finally {
      // Frees the button after a failure too; the typed values are still with the parent for
      // another try.
      setSending(false)
    }
  }

  return (
    <form className="hub-form" onSubmit={submit}>
      <label>
        Nom du projet
        <input
          autoFocus
          type="text"
          className="frame-field"
          placeholder="Nom du projet"
          value={form.nom}
          onChange={(event) => change({ ...form, nom: event.target.value })}
        />
      </label>
      <label>
        Localisation
        <input
          type="text"
          className="frame-field"
          placeholder="Ville et département"
          value={form.localisation}
          onChange={(event) => change({ ...form, localisation: event.target.value })}
        />
      </label>
      <label>
        Typologie
        <select
          className="frame-field"
          value={form.typologie}
          onChange={(event) => change({ ...form, typologie: event.target.value as Typologie })}
        >
          {TYPOLOGIES.map((typologie) => (
            <option key={typologie} value={typologie}>
              {TYPOLOGIE_LABELS[typologie]}
            </option>
          ))}
        </select>
      </label>
      <div className="hub-form-end">
        <p role="alert">{error}</p>
        <button type="submit" className="frame-button frame-button-primary" disabled={isSending}>
          {isSending ? "Enregistrement…" : projetId ? "Enregistrer la fiche" : "Créer le projet"}
        </button>
      </div>
    </form>
  )
}
