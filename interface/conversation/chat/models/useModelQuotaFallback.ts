/*
 * Listens to the response stream of one conversation and, when an error event reads as a used-up
 * quota, moves the conversation to another model of the same provider, or warns when there is
 * none. The exhausted models and the last turn handled are kept in refs, so they outlast renders
 * without causing any.
 */
import { useEffect, useEffectEvent, useRef } from "react"
import { useTranslation } from "react-i18next"
import type { ResponseStreamEvent } from "#interface/foundation/bridge/channelRecords.ts"
import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import { showSuccess, showWarning } from "#interface/foundation/links/showError.ts"
import { isQuotaError, pickFallbackModel } from "./quotaFallback.ts"
import type { ModelSelection } from "./useModelSelection.ts"

/** Changes the model of the conversation when the current one has no more to give, once a turn. */
export function useModelQuotaFallback(
  conversationId: string,
  { currentModel, providers, handleSelectModel }: ModelSelection,
): void {
  const { t } = useTranslation()
  const exhausted = useRef(new Set<string>())
  const settledTurn = useRef<string>(undefined)

  // An effect event sees the model and providers of the latest render, so the subscription below
  // depends on the conversation alone.
  const failed = useEffectEvent(async ({ data, msg_id }: ResponseStreamEvent) => {
    if (!isQuotaError(data) || settledTurn.current === msg_id) return
    // Set before the await, so a second error with the same msg_id stops at the check above while
    // the switch is still pending.
    settledTurn.current = msg_id
    // Names stay here while the component is mounted, so repeated failures work through the
    // provider's models and end in the warning, instead of swinging between two of them.
    if (currentModel) exhausted.current.add(currentModel.useModel)
    const fallback = currentModel && pickFallbackModel(providers, currentModel, exhausted.current)
    if (!fallback) return showWarning(t("conversation.chat.quotaExceededNoFallback"))
    await handleSelectModel(fallback.provider, fallback.model)
    return showSuccess(t("conversation.chat.quotaSwitched", { model: fallback.model }))
  })
  useEffect(
    () =>
      conversation.responseStream.on((event) => {
        if (event.type === "error" && event.conversation_id === conversationId) void failed(event)
      }),
    [conversationId],
  )
}
