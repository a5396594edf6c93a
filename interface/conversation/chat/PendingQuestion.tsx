import { useState, type ComponentProps } from "react"
import { useMessageList } from "../messages/MessageListProvider.tsx"
import { pendingAskUserQuestions } from "../messages/pendingAskUserQuestions.ts"
import { AskUserPanel } from "../questions/AskUserPanel.tsx"

/** The form of the questions that the agent waits for, if any. Apart, since it alone follows every word of an answer. */
export function PendingQuestion({
  onAnswer,
  ...panel
}: Omit<ComponentProps<typeof AskUserPanel>, "questions">) {
  const pending = pendingAskUserQuestions(useMessageList())
  const [answered, setAnswered] = useState<typeof pending>()
  // Once answered it is out of sight, and comes back as it was filled when the answer was not taken.
  const shown = pending ?? answered
  if (!shown) return null
  const answer = async (text: string) => {
    setAnswered(shown)
    try {
      await onAnswer(text)
    } finally {
      setAnswered(undefined)
    }
  }
  return (
    <div hidden={!pending}>
      <AskUserPanel key={shown.key} questions={shown.questions} onAnswer={answer} {...panel} />
    </div>
  )
}
