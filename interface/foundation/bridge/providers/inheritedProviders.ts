/*
 * Gives fixed answers for models, agents, tasks and extensions, so that callers receive a
 * well-formed result.
 */
import { defaultModelRecord } from "../../access/defaultModel.ts"
import { ipcBridge } from "../ipcBridge.ts"

/** Channels that screens still ask, of things that this version has one of, or none. */
export function installInheritedProviders(): void {
  const { agentConversation, extensions, mode, task } = ipcBridge
  mode.getModelConfig.provider(() => [defaultModelRecord("orvel")])
  // Nothing is stored: the next `getModelConfig` still gives the default record.
  mode.saveModelConfig.provider(() => ({ success: true }))
  agentConversation.getAvailableAgents.provider(() => ({ success: true, data: [] }))
  task.getRunningCount.provider(() => ({ success: true, count: 0 }))
  // These channels answer with a bare array, unlike `getAvailableAgents`, which wraps its list.
  for (const list of [
    extensions.getThemes,
    extensions.getAssistants,
    extensions.getAgents,
    extensions.getMcpServers,
    extensions.getSkills,
    extensions.getLoadedExtensions,
  ]) {
    list.provider(() => [])
  }
}
