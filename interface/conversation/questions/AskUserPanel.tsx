import { useRef, useState } from "react"
import type { AskUserQuestion } from "#common/conversation/runEvents.ts"
import { composeAskUserAnswer } from "./composeAskUserAnswer.ts"
import { QuestionsForm } from "./QuestionsForm.tsx"
import "./questions.css"

interface AskUserPanelProps {
  questions: readonly AskUserQuestion[]
  /** The agent works, or the queue is held: nothing can be answered now. */
  busy: boolean
  /** Sends the answer as the user's next message; rejects when it could not be sent. */
  onAnswer(text: string): Promise<void>
}

/** The questions that the agent waits for, as a form above the send box. Key it by conversation and question. */
export function AskUserPanel({ questions, busy, onAnswer }: AskUserPanelProps) {
  const [isSending, setSending] = useState(false)
  const [hasFailed, setFailed] = useState(false)
  // A second press may come before the first one is drawn.
  const sending = useRef(false)

  async function submit(answers: string[]): Promise<void> {
    if (busy || sending.current) return
    sending.current = true
    setSending(true)
    setFailed(false)
    try {
      await onAnswer(composeAskUserAnswer(questions, answers))
    } catch {
      setFailed(true)
    } finally {
      sending.current = false
      setSending(false)
    }
  }
  return (
    <section className="ask-user" aria-label="Précisions demandées">
      <h2>Orvel a besoin d’une précision</h2>
      <fieldset disabled={busy || isSending}>
        <QuestionsForm questions={questions} onSubmit={(answers) => void submit(answers)} />
      </fieldset>
      {hasFailed && <p role="alert">La réponse n’a pas été envoyée. Réessaie ou réponds dans le chat.</p>}
      <p>Tu peux aussi répondre directement dans le chat.</p>
    </section>
  )
}
