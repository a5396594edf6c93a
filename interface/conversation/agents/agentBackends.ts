/*
 * Turns a request to start a conversation into the parameters that create it. The agent's key is
 * first reduced to a backend family, and that family then decides which extra fields are sent,
 * along one path for preset assistants and another for plain agents. The shared fields are merged
 * around them.
 */
import type { ModelSelection } from "#interface/foundation/access/defaultModel.ts"

export type AgentBackend = "orvel" | "orvelrs" | "openclaw-gateway" | "nanobot" | "remote" | "acp"

const FAMILIES: Record<string, AgentBackend> = {
  orvel: "orvel",
  gemini: "orvel",
  orvelrs: "orvelrs",
  "openclaw-gateway": "openclaw-gateway",
  openclaw: "openclaw-gateway",
  nanobot: "nanobot",
  remote: "remote",
}

/** The family of an agent; any key unknown here names an agent of the command line. */
export function normalizeAgentBackend(key: string): AgentBackend {
  // Looks at own keys only, so a name like `constructor` falls to "acp" as other unknown names do.
  return Object.hasOwn(FAMILIES, key) ? FAMILIES[key]! : "acp"
}

export interface ConversationLaunch {
  backend: string
  name: string
  agentName?: string
  presetAssistantId?: string
  workspace: string
  model: ModelSelection
  cliPath?: string
  customAgentId?: string
  customWorkspace?: boolean
  isPreset?: boolean
  /** The agent that a preset assistant runs on. */
  presetAgentType?: string
  presetResources?: { rules?: string; enabledSkills?: string[]; excludeBuiltinSkills?: string[] }
  sessionMode?: string
  currentModelId?: string
  extra?: Record<string, unknown>
}

export interface ConversationCreateParams {
  type: AgentBackend
  model: Omit<ModelSelection, "apiKey">
  name: string
  extra: Record<string, unknown> & { workspace: string }
}

/** What creates a conversation for an agent. The model's key stays where it is. */
export function buildConversationCreateParams(launch: ConversationLaunch): ConversationCreateParams {
  // Takes the key out by destructuring, so the copy in `model` goes on without it; `launch.model`
  // itself is not changed.
  const { apiKey: _, ...model } = launch.model
  // Used for presets only: a preset runs on its own agent type when it has one, whatever `backend`
  // says.
  const effectiveType = launch.presetAgentType ?? launch.backend
  const type = normalizeAgentBackend(launch.isPreset ? effectiveType : launch.backend)
  const { sessionMode, currentModelId } = launch
  // Later spreads win. `launch.extra` can replace the workspace fields, but not the preset or
  // agent fields, nor a mode or model id that is set. Preset fields that are undefined still
  // overwrite the same keys from `launch.extra`.
  const extra = {
    workspace: launch.workspace,
    customWorkspace: launch.customWorkspace ?? true,
    ...launch.extra,
    ...(launch.isPreset ? presetExtra(launch, type, effectiveType) : agentExtra(launch, type)),
    ...(sessionMode && { sessionMode }),
    ...(currentModelId && { currentModelId }),
  }
  return { type, model, name: launch.name, extra }
}

function presetExtra(
  { presetResources = {}, presetAssistantId, customAgentId }: ConversationLaunch,
  type: AgentBackend,
  effectiveType: string,
) {
  const { rules, enabledSkills, excludeBuiltinSkills } = presetResources
  // The rules travel as `presetRules` for the "orvel" family and as `presetContext` for the
  // others. Since "acp" covers many agents, `backend` must then say which one is meant.
  return {
    enabledSkills,
    excludeBuiltinSkills,
    presetAssistantId: presetAssistantId ?? customAgentId,
    ...(type === "orvel" ? { presetRules: rules } : { presetContext: rules }),
    ...(type === "acp" && { backend: effectiveType }),
  }
}

function agentExtra(
  { backend, agentName, name, cliPath, customAgentId }: ConversationLaunch,
  type: AgentBackend,
) {
  // A remote agent is known by its id alone; the remaining families besides "acp" and the gateway
  // need no fields of their own.
  if (type === "remote") return { remoteAgentId: customAgentId }
  if (type !== "acp" && type !== "openclaw-gateway") return {}
  return {
    backend,
    agentName: agentName || name,
    ...(cliPath && { cliPath }),
    ...(customAgentId && { customAgentId }),
  }
}
