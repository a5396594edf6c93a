/*
 * Serves the calls that open, list, search, read and delete conversations. A page opens the
 * conversation before each message, and that call either creates the record or gives back the
 * known one unchanged. Reading joins the stored messages with the state of their jobs, which tells
 * an answer still being written from one that was cut.
 */
import { z } from "zod"
import { Refusal } from "#backend/http/refusal.ts"
import { get, post, remove, type Route } from "#backend/http/route.ts"
import { projects } from "#backend/projects/projectTable.ts"
import { answerJob } from "./answerMessage.ts"
import { conversations, lastMessages, toBackendConversation } from "./conversationTables.ts"
import { openConversations } from "./openConversations.ts"
import { searchConversations } from "./searchConversations.ts"
import { toStoredMessage } from "./storedMessages.ts"

export const conversationRoutes: Route[] = [
  /** Repeated before each message: the conversation keeps the project it was started in. */
  post("/api/moex/conversations/ensure", {
    body: z.object({
      conversationId: z.string().min(1).max(200),
      title: z.string().default(""),
      projectId: z.string().nullish(),
    }),
    permission: "CHAT",
    onlyReads: true,
    // The project of a known conversation goes before the one in the body, so asking again with
    // another project does not change which one is looked at. The id of a deleted project is
    // refused before anything is created.
    project({ records, body }) {
      const id = records.find(conversations, body.conversationId)?.projectId ?? body.projectId
      if (id && !records.find(projects, id)) throw new Refusal(404, PROJECT_GONE)
      return id
    },
    answer({ records, body: { conversationId: id, title, projectId = null } }) {
      const known = records.find(conversations, id)
      // Refused only when there is no project at all. A known conversation is still answered then.
      if (!known && records.count(projects) === 0) throw new Refusal(409, "NO_PROJECT")
      const { projectId: project } =
        known ??
        records.create(conversations, { title: title === UNNAMED ? "" : title }, { id, project: projectId })
      return { conversationId: id, projectId: project }
    },
  }),

  /** All of them, or those that hold the words. */
  get("/api/moex/conversations", {
    query: z.object({ q: z.string().optional() }),
    // Only an absent `q` lists everything: an empty one is a search, which finds nothing.
    answer: (call) =>
      call.query.q === undefined
        ? openConversations(call).map(toBackendConversation)
        : searchConversations(call, call.query.q),
  }),

  get("/api/moex/conversations/:conversation", {
    owner: conversations,
    permission: "CHAT",
    query: z.object({ limit: z.coerce.number().int().min(1).default(200) }),
    // A message stored as "streaming" is really being written only while its job runs; otherwise
    // `toStoredMessage` shows it as aborted.
    answer: ({ records, jobs, user, owner, query: { limit } }) => ({
      conversation: toBackendConversation(owner),
      messages: lastMessages(records, owner.id, limit).map((message) =>
        toStoredMessage(message, jobs.find(answerJob(user, message.id))?.state === "running"),
      ),
    }),
  }),

  remove("/api/moex/conversations/:conversation", {
    owner: conversations,
    permission: "CHAT",
    onlyReads: true,
    answer: ({ records, owner }) => records.remove(conversations, owner.id),
  }),
]

/** What pages call a conversation that nobody has named: its first message will. */
const UNNAMED = "Brisal"

const PROJECT_GONE =
  "Le projet de cette discussion n’existe plus. Ouvrez une discussion dans un autre projet."
