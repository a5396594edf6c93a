import { join } from "node:path"
import type { DesktopApplication } from "#runtime/desktopRuntime.ts"
import { identityKeys, originePrompts, type CloudConfig } from "./cloudConfig.ts"
import type { HelperPrograms } from "./helperPrograms.ts"
import type { RunSecrets } from "./runSecrets.ts"

export interface EnvironmentSources {
  inherited: NodeJS.ProcessEnv
  application: Pick<DesktopApplication, "version" | "folder">
  port: number
  secrets: RunSecrets
  cloud: CloudConfig
  programs: HelperPrograms
  /** Empty when the user has none. */
  modelKey: string
  /** Where the reader of public pages answers; empty when it didn't start. */
  referenceEnv: Record<string, string>
}

const MODEL = "claude-sonnet-5"

/**
 * The backend's whole configuration: nothing reaches it from a page. A key left undefined here is taken away from what
 * the desktop process inherited.
 */
export function serverEnv(sources: EnvironmentSources): NodeJS.ProcessEnv {
  const { inherited, application, port, secrets, cloud, programs, modelKey, referenceEnv } = sources
  const userData = application.folder("userData")
  const { gatewayOrigin } = cloud
  const underGateway = (path: string) => (gatewayOrigin ? gatewayOrigin + path : undefined)
  // Pages loaded from files send this origin. Never "null": a sandboxed frame of any web site sends that one.
  const origins = [`http://localhost:${port}`, `http://127.0.0.1:${port}`, "file://"].join(",")

  return {
    ...inherited,
    ORVEL_MAIL_BRIDGE_CAPABILITY: secrets.secretDuPontMail,
    ...referenceEnv,
    ORVEL_SHELL_SECRET: secrets.secretDuShell,
    ORVEL_BOITE_NOIRE: userData,
    NODE_ENV: "production",
    ORVEL_DESKTOP: "true",
    ORVEL_AGENT_ENGINE: "anthropic-sdk",
    ORVEL_SDK_LOCAL: "0",
    ANTHROPIC_MODEL: MODEL,
    ANTHROPIC_MODEL_LIGHT: MODEL,
    ANTHROPIC_MODEL_HEAVY: MODEL,
    PORT: String(port),
    HOSTNAME: "127.0.0.1",
    CRON_SECRET: inherited.CRON_SECRET || secrets.scheduledTasks,
    ORVEL_LLM_MODE: "proxy",
    ORVEL_DB_MODE: "proxy",
    ORVEL_APP_VERSION: application.version,
    // Without a gateway, the user's own model key goes to the provider's own address.
    ANTHROPIC_BASE_URL: underGateway("/llm/v1"),
    ANTHROPIC_BETA_CACHE_1H: "1",
    ORVEL_PROXY_URL: underGateway("/db"),
    // Receives the user's session token: never taken from the environment.
    ORVEL_PROMPTS_URL: originePrompts(cloud) || undefined,
    ORVEL_BACKEND_URL: underGateway(""),
    SANDBOX_CLOUD_URL: underGateway("/sandbox"),
    ORVEL_DOCUMENT_TOOLS: "remote",
    ORVEL_STORAGE_DIR: join(userData, "storage"),
    ...(programs.officecli && { OFFICECLI_BIN: programs.officecli }),
    ...(programs.python && { ORVEL_PYTHON_BIN: programs.python }),
    ...(programs.pythonPlans && { ORVEL_PYTHON_PLANS_BIN: programs.pythonPlans }),
    CORS_ORIGINS: origins,
    ALLOWED_ORIGINS: origins,
    APP_BASE_URL: `http://127.0.0.1:${port}`,
    ...(modelKey && { ANTHROPIC_API_KEY: modelKey }),
    ...identityKeys(inherited, cloud),
  }
}
