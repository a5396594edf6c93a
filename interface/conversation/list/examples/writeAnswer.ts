/*
 * Plays an answer into a conversation marked as running: it adds a question, then emits pieces of
 * the example answers on the response stream at a steady rate. All pieces carry one `msg_id`, as
 * parts of a single message.
 */
import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import { messagesOf } from "../../messages/conversationMessages.ts"
import { whileRunning } from "../../run/whileRunning.ts"
import { exampleMessages } from "./exampleMessages.ts"

const PIECE = 4
/**
 * Read once, when the module loads, from the query within the hash. By default, 200 pieces of 4
 * characters make 800 characters a second.
 */
const PIECES_A_SECOND = Number(new URLSearchParams(location.hash.split("?")[1]).get("vitesse") ?? 200)

/** The user asks, and an answer comes in small pieces, as the service sends it. */
export async function writeAnswer(conversationId: string, seconds = 10): Promise<void> {
  const turnId = `tour-${Date.now()}`
  const text = exampleMessages(conversationId, 400)
    .map((row) => (row.type === "text" && row.position === "left" ? row.content.content : ""))
    .join("\n\n")
  await whileRunning(conversationId, async () => {
    messagesOf(conversationId).add({
      id: turnId,
      msg_id: turnId,
      conversation_id: conversationId,
      type: "text",
      position: "right",
      content: { content: "Résume ce qui a été dit." },
      createdAt: Date.now(),
    })
    const start = performance.now()
    let sent = 0
    while (sent < seconds * PIECES_A_SECOND) {
      await new Promise((resolve) => setTimeout(resolve, 5))
      // Timers come late, so the clock decides how many pieces are due: after 50 ms at 200 a
      // second, pieces 0 to 9 have gone out.
      const due = ((performance.now() - start) / 1000) * PIECES_A_SECOND
      for (; sent < due; sent++)
        conversation.responseStream.emit({
          type: "content",
          data: { content: text.slice(sent * PIECE, (sent + 1) * PIECE) },
          msg_id: `${turnId}-reponse`,
          conversation_id: conversationId,
        })
    }
  })
}
