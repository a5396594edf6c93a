/*
 * Turns a first message into a conversation in three stages: read the default model, create the
 * conversation over the bridge, then file what belongs to the new id. The id comes out of the
 * create call, so the execution mode and the message have to wait for it. A missing model ends in
 * a warning and a thrown error in an error message; the caller gets undefined either way.
 */
import i18next from "i18next"
import { titleFromText } from "#common/conversation/titleFromText.ts"
import type { ExecutionMode } from "#common/conversation/executionModes.ts"
import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import { showError, showWarning } from "#interface/foundation/links/showError.ts"
import { eventBus } from "#interface/foundation/state/eventBus.ts"
import { buildConversationCreateParams } from "../agents/agentBackends.ts"
import { readDefaultModel } from "../chat/models/defaultModel.ts"
import { setExecutionMode } from "../run/executionMode.ts"
import { leaveFirstMessage } from "../run/firstMessage.ts"

interface FirstMessage {
  input: string
  files: string[]
  executionMode: ExecutionMode
}

/** Opens a conversation, which sends this message once it is on screen. Answers its id; nothing when it failed. */
export async function openConversation(first: FirstMessage): Promise<string | undefined> {
  try {
    const model = await readDefaultModel()
    if (!model) return void showWarning(i18next.t("conversation.noModelConfigured"))
    const { id } = await conversation.create.invoke(
      buildConversationCreateParams({
        backend: "orvel",
        name: titleFromText(first.input) ?? first.input,
        workspace: "",
        model,
        customWorkspace: false,
        extra: { defaultFiles: first.files, webSearchEngine: "default" },
      }),
    )
    // Called before the id is returned, so that the mode and the message are filed before the
    // caller can show the conversation.
    setExecutionMode(id, first.executionMode)
    eventBus.emit("chat.history.refresh")
    leaveFirstMessage(id, first)
    return id
  } catch (error) {
    console.error("Failed to create conversation:", error)
    return void showError(i18next.t("conversation.createFailed"))
  }
}
