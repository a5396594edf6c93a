/*
 * Shows a page message at one place among several. Errors are announced as alerts, successes as a
 * quieter status.
 */
import { CircleAlert, CircleCheck } from "lucide-react"
import type { PageMessage } from "./pageMessage.ts"

/** The page's message, when it belongs at this place. */
export function MessageLine({ message, at }: { message: PageMessage | null; at?: string }) {
  // Places have to match exactly: without `at`, only a message that names no place is shown.
  if (!message || message.at !== at) return null
  const Icon = message.type === "error" ? CircleAlert : CircleCheck
  return (
    <p
      className={`sign-in-message sign-in-message-${message.type}`}
      role={message.type === "error" ? "alert" : "status"}
    >
      <Icon aria-hidden size={16} strokeWidth={2} />
      {message.text}
    </p>
  )
}
