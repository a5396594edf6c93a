/*
 * Builds the single assistant model from fixed values and the build configuration, alone or as a
 * selection that names the model in use.
 */
import { readBuildConfig } from "../bridge/buildConfiguration.ts"

/** The one model the assistant settings show. */
export interface ModelRecord {
  id: string
  platform: "anthropic"
  name: string
  baseUrl: string
  apiKey: string
  model: string[]
  enabled: boolean
}

export interface ModelSelection extends ModelRecord {
  useModel: string
}

const MODEL = "claude-sonnet-4-6"

/**
 * A key of blanks counts as none: "  " trims to "", and `||` then takes the token of the build.
 */
export function defaultModelRecord(key?: string): ModelRecord {
  return {
    id: "orvel-default-model",
    platform: "anthropic",
    name: "Orvel",
    baseUrl: readBuildConfig("ORVEL_LLM_PROXY_URL", ""),
    apiKey: key?.trim() || readBuildConfig("ORVEL_LLM_PROXY_TOKEN", ""),
    model: [MODEL],
    enabled: true,
  }
}

export function defaultModelSelection(key?: string): ModelSelection {
  return { ...defaultModelRecord(key), useModel: MODEL }
}
