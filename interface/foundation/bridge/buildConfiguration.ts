/**
 * Settings given when the application is packaged. Named one by one: whoever opens the pages' files reads them, so they
 * hold no other part of that environment, and no client secret of a mail provider.
 */
const SETTINGS = {
  ORVEL_LLM_PROXY_URL: import.meta.env.ORVEL_LLM_PROXY_URL,
  ORVEL_LLM_PROXY_TOKEN: import.meta.env.ORVEL_LLM_PROXY_TOKEN,
  ORVEL_GOOGLE_CLIENT_ID: import.meta.env.ORVEL_GOOGLE_CLIENT_ID,
  ORVEL_MICROSOFT_CLIENT_ID: import.meta.env.ORVEL_MICROSOFT_CLIENT_ID,
  ORVEL_MICROSOFT_TENANT_ID: import.meta.env.ORVEL_MICROSOFT_TENANT_ID,
  ORVEL_MULTI_INSTANCE: import.meta.env.ORVEL_MULTI_INSTANCE,
}

export type BuildConfigurationKey = keyof typeof SETTINGS

export function readBuildConfig(key: BuildConfigurationKey): string | undefined
export function readBuildConfig(key: BuildConfigurationKey, otherwise: string): string
export function readBuildConfig(key: BuildConfigurationKey, otherwise?: string): string | undefined {
  const value: unknown = SETTINGS[key]
  return (typeof value === "string" && value.trim()) || otherwise
}
