import { FIRST_MESSAGE_KEY_BEGINNING } from "#interface/foundation/state/storageKeys.ts"
import { sessionStore } from "#interface/foundation/storage/safeStorage.ts"
import { giveBackToDraft } from "../drafts/draft.ts"
import { sendOrGiveBack, type Command } from "./sendCommand.ts"

/** Leaves the message that opens a conversation to the conversation's own page, which sends it. */
export function leaveFirstMessage(conversationId: string, command: Command): void {
  const isLeft = sessionStore.setJson(FIRST_MESSAGE_KEY_BEGINNING + conversationId, command)
  if (!isLeft) giveBackToDraft(conversationId, command)
}

/** Sends the message left for this conversation, once; nothing when there is none. */
export async function sendFirstMessage(conversationId: string): Promise<void> {
  const command = takeFirstMessage(conversationId)
  if (command) await sendOrGiveBack(conversationId, command)
}

/** For a page that has nothing to send it with. */
export function putFirstMessageInDraft(conversationId: string): void {
  const command = takeFirstMessage(conversationId)
  if (command) giveBackToDraft(conversationId, command)
}

function takeFirstMessage(conversationId: string): Command | undefined {
  const key = FIRST_MESSAGE_KEY_BEGINNING + conversationId
  const command = sessionStore.getJson(key) as Command | undefined
  sessionStore.set(key, null)
  return command
}
