import useSWRImmutable from "swr/immutable"
import type { ModelRecord } from "#interface/foundation/access/defaultModel.ts"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import { hasModelCapability } from "../../agents/modelCapabilities.ts"

/** Where models come from. Those that `modelEnabled` switches off are not offered. */
export type ModelProvider = ModelRecord & { modelEnabled?: Record<string, boolean> }

export type ChosenModel = LocalConversation["model"]

/** The models of a provider that may drive a conversation. */
export function primaryModelsOf({
  model,
  modelEnabled,
}: Pick<ModelProvider, "model" | "modelEnabled">): string[] {
  return model.filter(
    (name) =>
      modelEnabled?.[name] !== false &&
      hasModelCapability(name, "function_calling") !== false &&
      hasModelCapability(name, "excludeFromPrimary") !== true,
  )
}

/** Those that offer a model. */
export async function readModelProviders(): Promise<ModelProvider[]> {
  const providers = await ipcBridge.mode.getModelConfig.invoke()
  return providers.filter((provider) => provider.enabled && primaryModelsOf(provider).length > 0)
}

/** Undefined until they are read. */
export function useModelProviders(): ModelProvider[] | undefined {
  return useSWRImmutable("model.config", readModelProviders).data
}
