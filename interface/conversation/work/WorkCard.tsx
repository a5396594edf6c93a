/*
 * Shows the work of one turn as a card whose header stays visible and whose body folds. The
 * messages are reduced to content, the facts of the run are joined to it, and workCardState turns
 * both, with the current time, into the texts and lists drawn here. A clock ticks only while the
 * run is alive, which keeps the running time moving without new props. The memo comparison looks
 * at the message objects one by one, so a new array holding the same objects does not redraw the
 * card, and neither would a message changed in place.
 */
import { Check, ChevronDown, LoaderCircle, TriangleAlert } from "lucide-react"
import { memo, useEffect, useMemo, useState, type ReactNode } from "react"
import { deliverRun } from "../delivery/conversationDeliveries.ts"
import type { ToolMessage } from "../list/displayItems.ts"
import { Fold } from "./Fold.tsx"
import { Operations } from "./Operations.tsx"
import { StepLine } from "./ToolStepRow.tsx"
import { useCurrentRun } from "./useCurrentRun.ts"
import { workCardContentOf } from "./workCardContent.ts"
import { workCardState, type WorkCardState } from "./workCardState.ts"
import { WorkPlan } from "./WorkPlan.tsx"
import "./work.css"

const TICK_MS = 1000

interface WorkCardProps {
  conversationId: string
  /** The tools of one turn. */
  messages: readonly ToolMessage[]
  /** When the user asked for this work. */
  askedAt?: number
  /** The card of the running or last turn. */
  derniere: boolean
}

/** What the agent does, or did, for one message of the user: a line that opens into its steps. */
export const WorkCard = memo(
  function WorkCard({ conversationId, messages, askedAt, derniere }: WorkCardProps) {
    // The clock redraws a live card every second; the memo spares it from reading the messages
    // again at each tick.
    const content = useMemo(() => workCardContentOf(messages), [messages])
    // Needs the content first: whether a deposit is missing depends on aPublie, which is read from
    // the messages.
    const run = useCurrentRun({ conversationId, askedAt, derniere, aPublie: content.aPublie })
    const maintenant = useNow(run.vivant)
    const state = workCardState({ ...content, ...run, maintenant })
    const narration = useNarrationOfStep(state)

    // A card mounted during a live run starts open, and one mounted afterwards starts closed.
    const [isOpen, setOpen] = useState(run.vivant)
    const [wasAlive, setWasAlive] = useState(run.vivant)
    // Adjusts state during render, so the card opens when the run starts and folds when it ends
    // without first painting the old position. Between those two changes the user's own toggling
    // stands. The guard must compare with wasAlive and update it, or the render would loop.
    if (wasAlive !== run.vivant) {
      setWasAlive(run.vivant)
      setOpen(run.vivant)
    }

    const { etat, titre, resume, chrono, explications, dernieresOperations } = state
    // An empty plan counts as none, the same rule as in workCardState. The two must agree, because
    // WorkPlan relies on the progression that is computed only for a plan with steps.
    const plan = content.plan?.length ? content.plan : undefined
    // The live details go inside the current step when there is a plan, and stand alone in the
    // body otherwise. Once the run is over the state carries neither narration nor recent
    // operations, so nothing is left to show here.
    const follow = (etat === "en-cours" || !plan) && (narration || dernieresOperations.length > 0) && (
      <div className="carte-travail-suivi">
        {narration && <p>{narration}</p>}
        {dernieresOperations.map((step) => (
          <div key={step.key} className="etape-ligne">
            <StepLine step={step} />
          </div>
        ))}
      </div>
    )
    return (
      <section className={`carte-travail carte-travail--${etat}`} data-testid="carte-de-travail">
        <button
          type="button"
          className="carte-travail-entete"
          data-testid="carte-de-travail-entete"
          aria-expanded={isOpen}
          onClick={() => setOpen(!isOpen)}
        >
          {ICONS[etat]}
          <span className="carte-travail-titre">{titre}</span>
          {resume && <span className="carte-travail-resume">{resume}</span>}
          {chrono && <span className="carte-travail-resume">{chrono}</span>}
          <ChevronDown size={16} className="carte-travail-fleche" aria-hidden />
        </button>
        {explications.length > 0 && (
          <div className="carte-travail-explications" role="status">
            {explications.map((text) => (
              <p key={text}>{text}</p>
            ))}
            {run.peutReessayer && (
              <button
                type="button"
                className="carte-travail-lien"
                onClick={() => void deliverRun(conversationId)}
              >
                Réessayer l’enregistrement
              </button>
            )}
          </div>
        )}
        <Fold isOpen={isOpen}>
          <div className="carte-travail-corps">
            {plan ? <WorkPlan plan={plan} state={state} follow={follow} /> : follow}
            {content.operations.length > 0 && <Operations operations={content.operations} />}
          </div>
        </Fold>
      </section>
    )
  },
  (before, next) =>
    before.derniere === next.derniere &&
    before.askedAt === next.askedAt &&
    before.messages.length === next.messages.length &&
    before.messages.every((message, index) => message === next.messages[index]),
)

/**
 * Typed over the full set of states, so adding one to WorkCardState fails to compile until it has
 * an icon.
 */
const ICONS: Record<WorkCardState["etat"], ReactNode> = {
  "en-cours": <LoaderCircle size={16} className="carte-travail-roue" aria-hidden />,
  enregistrement: <LoaderCircle size={16} className="carte-travail-roue" aria-hidden />,
  interrompu: <TriangleAlert size={16} aria-hidden />,
  termine: <Check size={16} aria-hidden />,
}

/** The time, each second while something runs. */
function useNow(isRunning: boolean): number {
  // Date.now is passed uncalled, as an initializer that React runs on the first render only.
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    // When the run stops, the last value stays. When it starts again, that old value serves until
    // the first tick a second later; formatChrono holds a negative difference at 0:00 meanwhile.
    if (!isRunning) return undefined
    const timer = setInterval(() => setNow(Date.now()), TICK_MS)
    return () => clearInterval(timer)
  }, [isRunning])
  return now
}

/** What the agent says stays with the step of the plan during which it said it. */
function useNarrationOfStep({ narration, indexCourant }: WorkCardState): string | undefined {
  // Remembers the latest narration together with the step that was current when it arrived. If a
  // text came at step 1 and the plan moves to step 2, it is hidden until a different text arrives.
  const [heard, setHeard] = useState<{ narration?: string; step?: number }>({})
  // Both updates happen during render and make their own condition false, which ends the
  // re-rendering. The second one covers a text heard before a current step was known: it is
  // attached to the first step that appears.
  if (narration !== heard.narration) setHeard({ narration, step: indexCourant })
  else if (heard.step === undefined && indexCourant !== undefined) setHeard({ narration, step: indexCourant })
  // Without a plan both sides are undefined, hence equal, and the narration is shown.
  return indexCourant === heard.step ? narration : undefined
}
