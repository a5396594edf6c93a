import { ConfigStorage } from "#interface/foundation/access/configStorage.ts"
import type { ModelSelection } from "#interface/foundation/access/defaultModel.ts"
import { primaryModelsOf, readModelProviders, type ModelProvider } from "./modelProviders.ts"

const DEFAULT_MODEL_KEY = "gemini.defaultModel"

/** The model of new conversations: the one last chosen as long as it is offered. None when nothing is. */
export async function readDefaultModel(): Promise<ModelSelection | undefined> {
  const chosen = pickDefaultModel(await readModelProviders(), await ConfigStorage.get(DEFAULT_MODEL_KEY))
  if (chosen) {
    const { id, useModel } = chosen
    await ConfigStorage.set(DEFAULT_MODEL_KEY, { id, useModel }).catch((error: unknown) =>
      console.error("Failed to save default model:", error),
    )
  }
  return chosen
}

/** `stored` names a provider and its model, or a model alone. */
export function pickDefaultModel(
  providers: readonly ModelProvider[],
  stored: unknown,
): ModelSelection | undefined {
  const { id, useModel } = (typeof stored === "string" ? { useModel: stored } : Object(stored)) as {
    id?: unknown
    useModel?: unknown
  }
  const offers = providers.flatMap((provider) =>
    primaryModelsOf(provider).map((useModel) => ({ ...provider, useModel })),
  )
  return (
    offers.find((offer) => offer.useModel === useModel && (id === undefined || offer.id === id)) ?? offers[0]
  )
}
