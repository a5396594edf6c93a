/*
 * Holds the model chosen for a conversation and checks it against what the providers offer now.
 * The choice lives in state, the model in use is derived from it, and both a replacement and a new
 * choice are written back to the conversation.
 */
import { useEffect, useMemo, useState } from "react"
import { conversation } from "#interface/foundation/bridge/ipcBridge.ts"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import { primaryModelsOf, useModelProviders, type ChosenModel, type ModelProvider } from "./modelProviders.ts"

export interface ModelSelection {
  /** None when no provider offers a model. */
  currentModel: ChosenModel | undefined
  providers: readonly ModelProvider[]
  handleSelectModel(provider: ModelProvider, model: string): Promise<void>
}

/** The model of a conversation, kept with it. */
export function useModelSelection({ id, model }: LocalConversation): ModelSelection {
  const providers = useModelProviders()
  const [chosen, setChosen] = useState<ChosenModel>(model)
  // Until the providers are known the stored choice stands; an empty list, by contrast, leaves no
  // model.
  const currentModel = useMemo(
    () => (providers ? offeredModel(providers, chosen) : chosen),
    [providers, chosen],
  )

  useEffect(() => {
    // offeredModel returns the very same object when the choice is still offered, so a different
    // reference means that a replacement has to be stored.
    if (currentModel && currentModel !== chosen)
      void conversation.update.invoke({ id, updates: { model: currentModel } })
  }, [id, currentModel, chosen])

  return {
    currentModel,
    providers: providers ?? [],
    async handleSelectModel(provider, useModel) {
      const next = { ...provider, useModel }
      // The state follows only once the update is accepted; otherwise the former model stays in
      // use.
      if (await conversation.update.invoke({ id, updates: { model: next } })) setChosen(next)
    },
  }
}

/** A model that is no longer offered gives way to the first that is. */
function offeredModel(providers: readonly ModelProvider[], chosen: ChosenModel): ChosenModel | undefined {
  const own = providers.find(({ id }) => id === chosen.id)
  if (own && primaryModelsOf(own).includes(chosen.useModel)) return chosen
  const [first] = providers
  return first && { ...first, useModel: primaryModelsOf(first)[0]! }
}
