import { readFileSync } from "node:fs"
import { join } from "node:path"
import type { DesktopApplication } from "#runtime/desktopRuntime.ts"

/** The deployment's settings, written when the application is packaged. None of them is secret. */
export interface CloudConfig {
  /** The hosted gateway, without a slash at the end. Without it nothing goes through a gateway. */
  gatewayOrigin?: string
  supabaseUrl?: string
  supabaseAnonKey?: string
  /** Where a test package fetches its prompts. */
  promptsUrl?: unknown
}

export interface IdentityKeys {
  NEXT_PUBLIC_SUPABASE_URL?: string
  NEXT_PUBLIC_SUPABASE_ANON_KEY?: string
}

/** Empty when the file is missing or broken. */
export function readCloudConfig(application: DesktopApplication): CloudConfig {
  try {
    const file = join(application.folder("resources"), "cloud-config.generated.json")
    return JSON.parse(readFileSync(file, "utf8")) ?? {}
  } catch {
    return {}
  }
}

/** The hosted identity service's address and public token: both or neither. */
export function identityKeys(inherited: NodeJS.ProcessEnv, cloud: CloudConfig): IdentityKeys {
  const url = inherited.NEXT_PUBLIC_SUPABASE_URL || cloud.supabaseUrl
  const token = inherited.NEXT_PUBLIC_SUPABASE_ANON_KEY || cloud.supabaseAnonKey
  return url && token ? { NEXT_PUBLIC_SUPABASE_URL: url, NEXT_PUBLIC_SUPABASE_ANON_KEY: token } : {}
}

/**
 * Where the backend fetches its prompts, with the user's session token: the gateway, or one path right under it that a
 * test package names.
 */
export function originePrompts({ gatewayOrigin = "", promptsUrl }: CloudConfig): string {
  if (!gatewayOrigin || typeof promptsUrl !== "string") return gatewayOrigin
  const [origin, path = ""] = [
    promptsUrl.slice(0, gatewayOrigin.length),
    promptsUrl.slice(gatewayOrigin.length),
  ]
  return origin === gatewayOrigin && /^\/[a-z0-9-]+$/.test(path) ? promptsUrl : gatewayOrigin
}
