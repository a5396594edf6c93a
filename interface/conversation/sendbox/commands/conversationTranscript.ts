/*
 * Turns a conversation into labelled plain text: a heading of four lines, then one block for each
 * message that has words to show. The labels and the date come from the caller.
 */
import { splitAttachedFiles } from "#common/conversation/attachedFiles.ts"
import type { TFunction } from "i18next"
import type { UiMessage } from "../../messages/uiMessage.ts"

export interface ExportedConversation {
  id: string
  name: string
  type: string
}

/** The whole conversation as plain text. */
export function conversationTranscript(
  { id, name, type }: ExportedConversation,
  list: readonly UiMessage[],
  t: TFunction,
  now: Date,
): string {
  const conversation = t("messages.export.conversationLabel")
  // A conversation without a name shows the general label in its place.
  const lines = [
    `${conversation}: ${name || conversation}`,
    `${t("messages.export.conversationIdLabel")}: ${id}`,
    `${t("messages.export.exportedAtLabel")}: ${now.toISOString()}`,
    `${t("messages.export.typeLabel")}: ${type}`,
    "",
  ]
  // Other kinds of message are left out, and do not count when deciding that there are none.
  const spoken = list.filter((message) => message.type === "text" || message.type === "tips")
  for (const { position, content } of spoken) {
    // Attached files are split from the words and listed below them, one to a line.
    const { text, files } = splitAttachedFiles(content.content)
    lines.push(`${roleOf(position, t)}:`, text, ...files, "")
  }
  if (spoken.length === 0) lines.push(t("messages.export.noMessages"))
  return lines.join("\n").trimEnd()
}

function roleOf(position: UiMessage["position"], t: TFunction): string {
  if (position === "right") return t("messages.export.userLabel")
  return position === "left" ? t("messages.export.assistantLabel") : t("messages.export.systemLabel")
}
