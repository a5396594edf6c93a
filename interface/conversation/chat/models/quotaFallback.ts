import { primaryModelsOf, type ChosenModel, type ModelProvider } from "./modelProviders.ts"

const QUOTA = ["quota", "resource_exhausted", "model_capacity_exhausted", "no capacity available"]
const EXCEEDED = ["limit", "exceed", "exhaust", "429"]

const INVALID_KEY = /api key not valid|api_key_invalid|invalid api key|google_api_key/
const OTHER_REFUSAL =
  /(?:status|code|error)[:\s]*(?:40[0134]|50[0234])|invalid url|not ?found|unauthorized|authentication|forbidden|access denied|invalid_argument/

/** Whether a failure says that the model has no more to give for now. */
export function isQuotaError(text: unknown): boolean {
  if (typeof text !== "string") return false
  const said = text.toLowerCase()
  if (OTHER_REFUSAL.test(said) && !INVALID_KEY.test(said)) return false
  return QUOTA.some((word) => said.includes(word)) && EXCEEDED.some((word) => said.includes(word))
}

/** The lighter a model, the more is left of it. */
export function modelRank(name: string): number {
  const said = name.toLowerCase()
  const weight = (word: string, rank: number) => (said.includes(word) ? rank : 0)
  return weight("lite", -2) + weight("flash", -1) + weight("pro", 2)
}

/** Another model of the same provider, the lightest first. */
export function pickFallbackModel(
  providers: readonly ModelProvider[],
  current: ChosenModel,
  exhausted: ReadonlySet<string>,
): { provider: ModelProvider; model: string } | undefined {
  const provider = providers.find(({ id }) => id === current.id)
  if (!provider) return undefined
  const [model] = primaryModelsOf(provider)
    .filter((name) => name && name !== current.useModel && name !== "manual" && !exhausted.has(name))
    .toSorted((one, other) => modelRank(one) - modelRank(other) || one.localeCompare(other))
  return model === undefined ? undefined : { provider, model }
}
