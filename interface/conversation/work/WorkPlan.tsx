/*
 * Draws the plan twice from the same list: as a segmented gauge and as an ordered list of steps.
 * The position comes from the state computed by workCardState, and the extra content is placed
 * inside the current step. After the run there is no current index, so neither the highlight nor
 * that content appears.
 */
import clsx from "clsx"
import type { ReactNode } from "react"
import type { WorkItem } from "../stream/toolItems.ts"
import type { WorkCardState } from "./workCardState.ts"

/** What the agent said it would do, and how far it is; `follow` tells more of the present step. */
export function WorkPlan({
  plan,
  state: { progression, indexCourant },
  follow,
}: {
  plan: readonly WorkItem[]
  state: WorkCardState
  follow: ReactNode
}) {
  // The assertions on progression hold only if the plan has at least one step and the state was
  // computed from that same plan.
  return (
    <>
      <div
        className="carte-travail-jauge"
        role="progressbar"
        aria-valuemin={0}
        aria-valuemax={plan.length}
        aria-valuenow={progression!.faites}
        aria-label={`${progression!.faites} étapes sur ${plan.length}`}
      >
        {plan.map(({ status }, index) => (
          <span
            key={index}
            className={clsx(status === "completed" && "faite", index === indexCourant && "courante")}
          />
        ))}
      </div>
      <ol className="carte-travail-plan">
        {plan.map((item, index) => (
          <li key={index} className={bulletOf(item, index === indexCourant)}>
            {item.description}
            {index === indexCourant && follow}
          </li>
        ))}
      </ol>
    </>
  )
}

/**
 * A final status wins over being current. A step still in progress when the run stopped is no
 * longer current and falls back to "a-venir".
 */
function bulletOf({ status }: WorkItem, isCurrent: boolean): string {
  if (status === "completed") return "faite"
  if (status === "cancelled" || status === "failed") return "abandonnee"
  return isCurrent ? "courante" : "a-venir"
}
