import type { ComponentProps } from "react"
import { useMessageList } from "../messages/MessageListProvider.tsx"
import { pendingAskUserQuestions } from "../messages/pendingAskUserQuestions.ts"
import { AskUserPanel } from "../questions/AskUserPanel.tsx"

/** The form of the questions that the agent waits for, if any. Apart, since it alone follows every word of an answer. */
export function PendingQuestion(panel: Omit<ComponentProps<typeof AskUserPanel>, "questions">) {
  const pending = pendingAskUserQuestions(useMessageList())
  return pending && <AskUserPanel key={pending.key} questions={pending.questions} {...panel} />
}
