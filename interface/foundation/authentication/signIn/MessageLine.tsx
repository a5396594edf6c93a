import { CheckCircleFilled, ExclamationCircleFilled } from "@ant-design/icons"
import type { PageMessage } from "./pageMessage.ts"

/** The page's message, when it belongs at this place. */
export function MessageLine({ message, at }: { message: PageMessage | null; at?: string }) {
  if (!message || message.at !== at) return null
  return (
    <p
      className={`sign-in-message sign-in-message-${message.type}`}
      role={message.type === "error" ? "alert" : "status"}
    >
      {message.type === "error" ? <ExclamationCircleFilled /> : <CheckCircleFilled />}
      {message.text}
    </p>
  )
}
