/*
 * Takes a message and answers it with a stream of events. The stream opens first, then the
 * conversation is found and `answerMessage` starts the run with that stream as its listener. The
 * response is returned while the answer is still being written, and `conclude` sends the last
 * events once the outcome is known.
 */
import { z } from "zod"
import { DEFAULT_EXECUTION_MODE, isExecutionMode } from "#common/conversation/executionModes.ts"
import { Refusal } from "#backend/http/refusal.ts"
import { type Call, post, type Route } from "#backend/http/route.ts"
import { projects } from "#backend/projects/projectTable.ts"
import type { Stored } from "#backend/storage/recordTable.ts"
import { answerMessage } from "./answerMessage.ts"
import { type Conversation, conversations } from "./conversationTables.ts"
import { openEventStream } from "./eventStream.ts"
import type { Outcome } from "./writeAnswer.ts"

export const messageRoutes: Route[] = [
  /** Answers as events. Whatever is refused is said by them too: the page reads nothing of a refused call. */
  post("/api/moex/messages", {
    // Checked below, for the same reason.
    project: null,
    body: z.object({
      conversationId: z.string().min(1),
      message: z.string().trim().min(1).max(200_000),
      messageId: z.string().min(1).max(200).optional(),
      executionMode: z.string().optional(),
      localFolders: z.array(z.string()).default([]),
    }),
    async answerLater(call) {
      const stream = openEventStream()
      // What remains in `body` is the message, its optional id and the local folders.
      const { executionMode, conversationId, ...body } = call.body
      try {
        const conversation = findConversation(call, conversationId)
        // An absent or unknown mode gives the default one instead of a refusal.
        const mode = isExecutionMode(executionMode) ? executionMode : DEFAULT_EXECUTION_MODE
        // `tell` passes the event alone, so the events of a run go out without a name. The signal
        // stops the run when the page leaves.
        const listener = { tell: stream.send, signal: stream.signal }
        const { answerId, outcome } = answerMessage(call, { ...body, conversation, mode }, listener)
        stream.send({ assistantMessageId: answerId }, "metadata")
        stream.send({ type: "step", step: "thinking", status: "start" })
        // Not awaited: waiting here would hold the response back until the whole answer was
        // written.
        void outcome.then((known) => conclude(known, answerId))
      } catch (error) {
        if (!(error instanceof Refusal)) throw error
        stream.send({ message: error.message, retryable: true }, "error")
        stream.close()
      }
      return stream.response

      // A failure sends one `error`, an aborted run sends nothing more, and any other sends
      // `complete` then `done`. A run that ended on a question is of the last kind, with the mode
      // "paused".
      function conclude({ mode, text, failure }: Outcome, runId: string): void {
        if (failure) stream.send({ message: failure.message, retryable: failure.isRetryable }, "error")
        else if (mode !== "aborted") {
          stream.send({ message: text }, "complete")
          stream.send({ type: "done", runId, mode })
        }
        // If the page has left, the stream has already dropped its controller and this does
        // nothing.
        stream.close()
      }
    },
  }),
]

const NOT_READY = "Cette discussion n’a pas encore pu être enregistrée. Envoyez de nouveau votre message."

/**
 * The route declares no project, so the right to chat is checked here, on the conversation's own
 * project. A conversation without a project has no such check.
 */
function findConversation(
  { records, rightsOn }: Pick<Call, "records" | "rightsOn">,
  id: string,
): Stored<Conversation> {
  const conversation = records.find(conversations, id)
  if (!conversation) throw new Refusal(404, NOT_READY)
  const project = conversation.projectId && records.get(projects, conversation.projectId)
  if (project && !rightsOn(project).permissions.includes("CHAT")) throw new Refusal(403)
  return conversation
}
