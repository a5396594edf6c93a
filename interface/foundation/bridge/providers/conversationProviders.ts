/*
 * Answers the conversation channels from the records kept by the page, and goes to the backend to
 * load an unknown conversation, to delete one or to send a message. Creation and loading both end
 * in `keep`, which stores a record and then announces it. Sending obtains the conversation code
 * through `core` and turns a thrown failure into both an error event and a failed result, so the
 * caller gets no rejection.
 */
import { authHeaders } from "../../access/authFetch.ts"
import { backendBaseUrl } from "../../access/backendBaseUrl.ts"
import { SessionExpiredError } from "../../access/sessionExpiry.ts"
import type { ConversationCore } from "../../conversations/conversationCore.ts"
import { FIRST_BACKEND_TITLE, NEW_CONVERSATION_NAME } from "../../conversations/conversationNames.ts"
import { conversationPlatformCache } from "../../conversations/conversationPlatforms.ts"
import { ConversationRefuseeError } from "../../conversations/conversationRefuseeError.ts"
import {
  localConversations,
  saveLocalConversations,
  type LocalConversation,
} from "../../conversations/localConversations.ts"
import { newConversationId, newLocalConversation } from "../../conversations/newLocalConversation.ts"
import { readActiveProject } from "../../projects/activeProject.ts"
import type { ConversationCreation, ConversationUpdate, MessageToSend } from "../channelRecords.ts"
import { conversation } from "../ipcBridge.ts"

/**
 * A record with the same id is replaced. Saving comes before the event, so a listener that rereads
 * the list finds the record.
 */
function keep(record: LocalConversation): LocalConversation {
  saveLocalConversations({ ...localConversations(), [record.id]: record })
  conversation.listChanged.emit({ conversationId: record.id, action: "created" })
  return record
}

/**
 * An empty id or name counts as absent and gets the generated id or the default name.
 */
function createConversation({ id, name, extra }: ConversationCreation): LocalConversation {
  const record = newLocalConversation(id || newConversationId(), name || NEW_CONVERSATION_NAME, Date.now())
  if (extra?.workspace) record.extra.workspace = extra.workspace
  // The window's project, whatever the request says: a conversation opens where the user works.
  record.extra.orvelProjectId = readActiveProject() ?? undefined
  return keep(record)
}

function updateConversation({ id, updates, mergeExtra }: ConversationUpdate): true {
  const known = localConversations()
  const before = known[id]
  // An unknown id is answered with true as well, but nothing is stored.
  if (!before) return true
  // With `mergeExtra`, a stored `{workspace: "/plans"}` and an update `{pinned: true}` give both
  // keys; without it only `pinned` remains. An update that has no `extra` keeps the stored one in
  // either case.
  const extra = { ...(mergeExtra || !updates.extra ? before.extra : {}), ...updates.extra }
  // `extra` must come after `updates`, whose own unmerged `extra` would otherwise win.
  const after = { ...before, ...updates, modifyTime: Date.now(), extra } as LocalConversation
  saveLocalConversations({ ...known, [id]: after })
  return true
}

async function removeConversation(id: string): Promise<boolean> {
  if (!id) return false
  try {
    const response = await fetch(`${backendBaseUrl}/api/moex/conversations/${encodeURIComponent(id)}`, {
      method: "DELETE",
      headers: await authHeaders(),
    })
    // A 404 means the backend has nothing left to delete, so the local record may go too. Any
    // other failure keeps it, and the user can try again.
    if (!response.ok && response.status !== 404) return false
  } catch {
    return false
  }
  // Read after the request has ended, so records saved in the meantime are not overwritten by an
  // older copy.
  const { [id]: _, ...others } = localConversations()
  saveLocalConversations(others)
  conversation.listChanged.emit({ conversationId: id, action: "removed" })
  return true
}

function sendingFailureText(error: unknown): string {
  return error instanceof ConversationRefuseeError || error instanceof SessionExpiredError
    ? error.message
    : "L'envoi n'a pas abouti. Réessayez dans un instant."
}

async function sendMessage(
  core: () => Promise<ConversationCore>,
  { conversation_id, msg_id, input, executionMode }: MessageToSend,
) {
  try {
    const { ensureBackendConversation, conversationPlatformFor, executionModeOf } = await core()
    const mode = executionMode || executionModeOf(conversation_id)
    // Not awaited: the pending promise is handed to `send` together with the message.
    const ready = ensureBackendConversation(conversation_id, FIRST_BACKEND_TITLE)
    const { refusal } = await conversationPlatformFor(conversation_id).send(msg_id, input, mode, ready)
    // The run has said it in the chat.
    return refusal === undefined ? { success: true as const } : { success: false as const, msg: refusal }
  } catch (error) {
    // A failure to obtain `core` ends here too, because that call is inside the `try`.
    const msg = sendingFailureText(error)
    conversation.responseStream.emit({ type: "error", data: msg, msg_id, conversation_id })
    return { success: false as const, msg }
  }
}

export function installConversationProviders(core: () => Promise<ConversationCore>): void {
  conversation.create.provider(createConversation)
  conversation.get.provider(async ({ id }) => {
    const known = localConversations()[id]
    if (known) return known
    const loaded = await (await core()).loadBackendConversation(id)
    // A null from the backend is passed on as the answer. A found conversation is stored, so the
    // next `get` is answered locally.
    return loaded && keep(loaded)
  })
  conversation.getAssociated.provider(() => [])
  conversation.update.provider(updateConversation)
  conversation.remove.provider(({ id }) => removeConversation(id))
  conversation.warmup.provider(() => {})
  conversation.sendMessage.provider((message) => sendMessage(core, message))
  conversation.stopStream.provider(({ conversation_id }) => {
    conversationPlatformCache.get(conversation_id)?.stop("*")
    return { success: true }
  })
}
