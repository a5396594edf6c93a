/*
 * Supplies the two commands offered after a slash: one copies the agent's last answer, the other
 * opens the export menu. Both start their work without waiting for it, and the copy reports its
 * own outcome to the user.
 */
import i18next from "i18next"
import { copyText } from "#interface/foundation/clipboard/copyText.ts"
import { showError, showSuccess, showWarning } from "#interface/foundation/links/showError.ts"
import { messagesOf } from "../../messages/conversationMessages.ts"
import { lastAnswer } from "./lastAnswer.ts"
import type { SlashCommand } from "./useSlashCommands.ts"

interface Surroundings {
  conversationId: string
  /** The agent works: its last answer is not there yet. */
  loading: boolean
  openExportFlow(): Promise<void>
}

export function builtinCommands({ conversationId, loading, openExportFlow }: Surroundings): SlashCommand[] {
  return [
    {
      name: "copy",
      description: i18next.t("messages.copy"),
      // Messages are read when the command runs, not when the list is built. During a turn nothing
      // is looked up, so the user gets the warning rather than the answer before.
      run: () => void copyAnswer(loading ? undefined : lastAnswer(messagesOf(conversationId).get())),
    },
    {
      name: "export",
      description: i18next.t("messages.export.commandDescription"),
      run: () => void openExportFlow(),
    },
  ]
}

async function copyAnswer(answer: string | undefined): Promise<void> {
  if (answer === undefined) return showWarning(i18next.t("messages.copyLastOutput.empty"))
  try {
    await copyText(answer)
    await showSuccess(i18next.t("messages.copySuccess"))
  } catch {
    await showError(i18next.t("messages.copyFailed"))
  }
}
