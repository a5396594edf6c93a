import type { ExecutionMode } from "#common/conversation/executionModes.ts"
import { titleFromText } from "#common/conversation/titleFromText.ts"
import { splitAttachedFiles } from "#common/conversation/attachedFiles.ts"
import { AgentFailure } from "#backend/agent/engine.ts"
import type { Call } from "#backend/http/route.ts"
import type { User } from "#backend/identity/user.ts"
import type { JobKey } from "#backend/jobs/jobs.ts"
import type { Stored } from "#backend/storage/recordTable.ts"
import { type Conversation, conversations, messages } from "./conversationTables.ts"
import { type Listener, type Outcome, writeAnswer } from "./writeAnswer.ts"

export type Surroundings = Pick<
  Call,
  "records" | "files" | "jobs" | "environment" | "fetch" | "now" | "user" | "rightsOn"
>

export interface Question {
  conversation: Stored<Conversation>
  message: string
  /** The page's own name for the message, by which it knows it again when the conversation is read back. */
  messageId?: string
  mode: ExecutionMode
  /** What may be read in a conversation without a project. */
  localFolders: string[]
}

/** Keeps the message and starts to answer it. The listener hears nothing before this returns. */
export function answerMessage(
  surroundings: Surroundings,
  question: Question,
  listener: Listener,
): { answerId: string; outcome: Promise<Outcome> } {
  const { records, jobs, user } = surroundings
  const { conversation } = question
  const answerId = records.transaction(() => keep(surroundings, question))
  const { promise: outcome, resolve } = Promise.withResolvers<Outcome>()
  jobs.start(answerJob(user, answerId, conversation.projectId), async () => {
    try {
      resolve(await writeAnswer(surroundings, question, answerId, listener))
    } catch (error) {
      resolve({ mode: "error", text: "", failure: new AgentFailure(NOT_KEPT) })
      throw error
    }
  })
  return { answerId, outcome }
}

const NOT_KEPT =
  "La réponse n’a pas pu être enregistrée. Vérifiez qu’il reste de la place sur le disque, puis relancez la demande."

/** While an answer is written, its project is not deleted. */
export function answerJob(user: User, answerId: string, project: string | null = null): JobKey {
  return { tenant: user.tenant, name: "agent", subject: answerId, project }
}

/** The message and its empty answer, whose id is returned. */
function keep({ records }: Surroundings, { conversation: parent, message, messageId }: Question): string {
  const isFree = messageId !== undefined && !records.find(messages, messageId)
  records.create(
    messages,
    { role: "user", contentText: message, contentJson: null, mode: null },
    { parent, id: isFree ? messageId : undefined },
  )
  // Changed even when it has its title: the last one used comes first.
  const title = parent.title || titleFromText(splitAttachedFiles(message).text)
  records.update(conversations, parent.id, { title })
  return records.create(
    messages,
    { role: "assistant", contentText: "", contentJson: null, mode: "streaming" },
    { parent },
  ).id
}
