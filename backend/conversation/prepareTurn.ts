/*
 * Builds what the agent receives for one answer: the message without its attached files, the
 * earlier messages, the documents and, where allowed, a way to publish. The new message and its
 * empty answer must already be stored, because the last two records are left out of the history.
 * With five stored, three are remembered, less the blank ones.
 */
import { splitAttachedFiles } from "#common/conversation/attachedFiles.ts"
import { isReadOnly } from "#common/rights/rights.ts"
import { projectDocuments } from "#backend/agent/documents/projectDocuments.ts"
import type { Turn } from "#backend/agent/engine.ts"
import { publishDraft } from "#backend/deliverables/publishDraft.ts"
import { projects } from "#backend/projects/projectTable.ts"
import type { Question, Surroundings } from "./answerMessage.ts"
import { lastMessages } from "./conversationTables.ts"

/** How many messages before this one are remembered. */
const REMEMBERED = 30

/** Gathers what the agent may know, read and write for one answer. */
export function prepareTurn(
  surroundings: Surroundings,
  { conversation, message, mode, localFolders }: Question,
  runId: string,
  signal: AbortSignal,
): Turn {
  const { records, environment, rightsOn } = surroundings
  const { text, files } = splitAttachedFiles(message)
  // Without a project, or when it has no working folders, the folders sent by the page are used.
  const project = conversation.projectId ? records.get(projects, conversation.projectId) : undefined
  // The last two are this message and the answer to write.
  const before = lastMessages(records, conversation.id, REMEMBERED + 2).slice(0, -2)
  // Without a project, or with read-only documents, `publish` stays undefined.
  const mayPublish = project && !isReadOnly(rightsOn(project), "documents")
  return {
    message: text,
    history: before
      .filter(({ contentText }) => contentText.trim() !== "")
      .map(({ role, contentText }) => ({ role, text: contentText })),
    mode,
    project: project ?? null,
    documents: projectDocuments(
      environment,
      { folders: project?.workingFolders ?? localFolders, files },
      signal,
    ),
    publish: mayPublish
      ? async (draft) => {
          // `runId` is the id of the stored answer, which ties the deliverable to it.
          const origin = { project: project.id, conversationId: conversation.id, runId }
          await publishDraft(surroundings, draft, origin)
        }
      : undefined,
    signal,
  }
}
