import { useId, useLayoutEffect, useRef } from "react"
import { flushSync } from "react-dom"
import { createRoot } from "react-dom/client"
import style from "./confirmDialog.css?raw"

export interface ConfirmOptions {
  /** The question. */
  titre: string
  texte?: string
  /** Text of the confirming button. */
  verbe?: string
  /** Text of the refusing button. */
  refus?: string
  /** `envoi` for a sending or another gesture that destroys nothing. */
  ton?: "envoi" | "danger"
}

/** Asks over whatever is on screen; true only when the user confirmed. */
export function confirmDialog(options: ConfirmOptions): Promise<boolean> {
  if (typeof document === "undefined") return Promise.resolve(false)
  const opener = document.activeElement
  const container = document.body.appendChild(document.createElement("div"))
  const root = createRoot(container)
  return new Promise((resolve) => {
    let answered = false
    const answer = (yes: boolean) => {
      if (answered) return
      answered = true
      root.unmount()
      container.remove()
      if (opener instanceof HTMLElement && opener.isConnected) opener.focus()
      resolve(yes)
    }
    flushSync(() => root.render(<Question {...options} answer={answer} />))
  })
}

/** Runs the action after a yes and answers what it answers; nothing after a no. */
export async function confirmThen<Result>(
  options: ConfirmOptions,
  action: () => Result | Promise<Result>,
): Promise<Result | undefined> {
  return (await confirmDialog(options)) ? action() : undefined
}

function Question(props: ConfirmOptions & { answer: (yes: boolean) => void }) {
  const { titre, texte, verbe = "Supprimer", refus = "Annuler", ton, answer } = props
  const dialog = useRef<HTMLDialogElement>(null)
  const refuse = useRef<HTMLButtonElement>(null)
  const id = useId()
  const [titleId, textId] = [`${id}titre`, `${id}texte`]

  useLayoutEffect(() => {
    const element = dialog.current!
    if (typeof element.showModal === "function") element.showModal()
    else element.open = true
    refuse.current!.focus()
  }, [])

  return (
    <dialog
      ref={dialog}
      className="fconf"
      data-testid="confirmation"
      aria-labelledby={titleId}
      aria-describedby={texte ? textId : undefined}
      // Takes the focus when its text is pressed: the keys then stay with it.
      tabIndex={-1}
      onCancel={(event) => {
        event.preventDefault()
        answer(false)
      }}
      onKeyDown={(event) => event.stopPropagation()}
      onMouseDown={(event) => {
        if (event.target !== event.currentTarget) return
        // The press would take the focus that the answer gives back.
        event.preventDefault()
        answer(false)
      }}
    >
      <style>{style}</style>
      <div className="fconf-corps">
        <h2 id={titleId} className="fconf-titre">
          {titre}
        </h2>
        {texte && (
          <p id={textId} className="fconf-texte">
            {texte}
          </p>
        )}
        <div className="fconf-actions">
          <button
            ref={refuse}
            type="button"
            className="fconf-btn"
            data-testid="confirmation-annuler"
            onClick={() => answer(false)}
          >
            {refus}
          </button>
          <button
            type="button"
            className={`fconf-btn ${ton === "envoi" ? "fconf-btn-envoi" : "fconf-btn-danger"}`}
            data-testid="confirmation-oui"
            onClick={() => answer(true)}
          >
            {verbe}
          </button>
        </div>
      </div>
    </dialog>
  )
}
