/*
 * Shows a link that unfolds the list of a turn's operations. The steps are first merged where they
 * repeat, then shortened, with a button that brings back the hidden ones.
 */
import { useState } from "react"
import { plural } from "#common/texts/plurals.ts"
import { Fold } from "./Fold.tsx"
import { collapseRepeatedSteps, visibleSteps, type ToolStep } from "./toolStep.ts"
import { ToolStepRow } from "./ToolStepRow.tsx"

/** Every operation of a turn, behind a link. */
export function Operations({ operations }: { operations: readonly ToolStep[] }) {
  const [isOpen, setOpen] = useState(false)
  // Kept here and not inside the fold, whose content goes away when closed: once asked for, the
  // full list is still full at the next opening.
  const [showsAll, setShowsAll] = useState(false)
  const { visibles, masquees } = visibleSteps(collapseRepeatedSteps(operations), showsAll)
  // Counts the operations before merging, so the link may announce more than the list has rows.
  const count = operations.length
  return (
    <div>
      <button
        type="button"
        className="carte-travail-lien"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        {isOpen ? "Masquer" : "Voir"} les {count} {plural(count, "opération")}
      </button>
      <Fold isOpen={isOpen}>
        <ul className="carte-travail-operations">
          {masquees > 0 && (
            <li>
              <button type="button" className="carte-travail-lien" onClick={() => setShowsAll(true)}>
                {masquees} {plural(masquees, "opération précédente", "opérations précédentes")}
              </button>
            </li>
          )}
          {visibles.map((step) => (
            <ToolStepRow key={step.key} step={step} />
          ))}
        </ul>
      </Fold>
    </div>
  )
}
