/*
 * Renders one operation of the agent in two forms. StepLine draws the bare line and is exported so
 * that the work card can reuse it, while ToolStepRow wraps that line in a button when there is
 * something to unfold. Both take the whole ToolStep and derive what they show from it; only the
 * row holds state, for its two levels of opening.
 */
import clsx from "clsx"
import { ChevronRight, X } from "lucide-react"
import { useState } from "react"
import { Fold } from "./Fold.tsx"
import type { ToolStep } from "./toolStep.ts"

/** One operation on one line, which opens into what was asked and what came of it. */
export function ToolStepRow({ step }: { step: ToolStep }) {
  const [isOpen, setOpen] = useState(false)
  // Kept apart from isOpen, so closing the row does not reset it: on reopening, the technical text
  // is still unfolded if it was before.
  const [showsTechnical, setShowsTechnical] = useState(false)
  const { input, output, detailTechnique } = step
  const line = (
    <span className="etape-ligne">
      <StepLine step={step} />
    </span>
  )
  // With no request, result or technical text, the row is a plain line without a button, since a
  // fold would open on nothing. Empty strings count as absent here.
  if (!input && !output && !detailTechnique) return <li className="etape">{line}</li>
  return (
    <li className="etape">
      <button
        type="button"
        className={clsx("etape-entete", isOpen && "ouverte")}
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        {line}
        <ChevronRight size={14} aria-hidden />
      </button>
      <Fold isOpen={isOpen}>
        <div className="etape-details">
          {input && <Detail title="Demande" text={input} />}
          {output && <Detail title="Résultat" text={output} />}
          {detailTechnique && (
            <>
              <button
                type="button"
                className="carte-travail-lien"
                aria-expanded={showsTechnical}
                onClick={() => setShowsTechnical(!showsTechnical)}
              >
                Détail technique
              </button>
              {showsTechnical && <pre>{detailTechnique}</pre>}
            </>
          )}
        </div>
      </Fold>
    </li>
  )
}

function Detail({ title, text }: { title: string; text: string }) {
  return (
    <section>
      <h4>{title}</h4>
      <pre>{text}</pre>
    </section>
  )
}

/** What an operation is, about what, and how often in a row. */
export function StepLine({ step: { name, desc, status, repetitions } }: { step: ToolStep }) {
  // A subject equal to the name is dropped rather than shown twice, and the count appears from the
  // second repetition on. The status doubles as a CSS class of the dot, so renaming a StepStatus
  // value also touches the stylesheet.
  return (
    <>
      {status === "error" ? (
        <X size={12} className="etape-echec" aria-label="Échec" />
      ) : (
        <span className={`etape-point ${status}`} aria-hidden />
      )}
      <span className="etape-nom">{name}</span>
      {desc && desc !== name && <span className="etape-sujet">{desc}</span>}
      {repetitions > 1 && (
        <span className="etape-fois" title={`${repetitions} fois de suite`}>
          ×{repetitions}
        </span>
      )}
    </>
  )
}
