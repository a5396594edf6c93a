import { STOPPED_ANSWER } from "#common/conversation/runEvents.ts"
import type { StoredMessage } from "#common/conversation/storedConversation.ts"
import type { Stored } from "#backend/storage/recordTable.ts"
import type { Message } from "./conversationTables.ts"

const CUT = "L’application s’est arrêtée pendant cette réponse : elle est incomplète."

/** The message as pages read it. An answer that nobody writes any more was cut by the end of the application. */
export function toStoredMessage(message: Stored<Message>, isBeingWritten: boolean): StoredMessage {
  const { id, role, contentText, contentJson, mode, createdAt } = message
  const wasCut = mode === "streaming" && !isBeingWritten
  const aborted = wasCut || mode === "aborted"
  const notices = contentJson?.avertissements ?? []
  return {
    id,
    role,
    contentText,
    contentJson: contentJson && {
      ...contentJson,
      avertissements: aborted
        ? [...notices, { level: "warning", message: wasCut ? CUT : STOPPED_ANSWER }]
        : notices,
    },
    mode: wasCut ? "aborted" : mode,
    aborted,
    createdAt,
  }
}
