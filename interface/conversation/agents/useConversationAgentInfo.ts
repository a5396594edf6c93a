/*
 * Finds the name and picture of the assistant behind a conversation. Stored and extension
 * assistants are read once through SWR, then each conversation is resolved against them: by its
 * agent id when it has one, otherwise by matching its identity. Built-in assistants need no
 * reading, so they resolve at once.
 */
import { useMemo } from "react"
import { useTranslation } from "react-i18next"
import useSWRImmutable from "swr/immutable"
import { ConfigStorage } from "#interface/foundation/access/configStorage.ts"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import {
  conversationAgentId,
  identityOf,
  matchAssistantIdentity,
  presetPayload,
  type AgentIdentity,
} from "./agentIdentity.ts"
import { BUILTIN_ASSISTANTS, type Assistant } from "./builtinAssistants.ts"

interface Assistants {
  custom: Assistant[]
  extensions: Assistant[]
}

async function readAssistants(): Promise<Assistants> {
  // A failure of the extensions bridge only empties their list, while a failed storage read
  // rejects the whole.
  const [own, agents, extensions] = await Promise.all([
    ConfigStorage.get<Assistant[]>("assistants"),
    ConfigStorage.get<Assistant[]>("acp.customAgents"),
    ipcBridge.extensions.getAssistants.invoke().catch(() => []),
  ])
  // Own assistants come first, so they win over custom agents with the same id.
  return { custom: [...(own ?? []), ...(agents ?? [])], extensions }
}

interface AgentInfo {
  info?: AgentIdentity
  /** An assistant may still be found for the conversation. */
  isLoading: boolean
}

export function useConversationAgentInfo(conversation: LocalConversation | undefined): AgentInfo {
  const locale = useTranslation().i18n.language || "en-US"
  const { data } = useSWRImmutable("assistants", readAssistants)
  return useMemo(
    () => (conversation ? agentInfoOf(conversation, locale, data) : { isLoading: false }),
    [conversation, locale, data],
  )
}

function agentInfoOf(conversation: LocalConversation, locale: string, known?: Assistants): AgentInfo {
  const { custom, extensions } = known ?? { custom: [], extensions: [] }
  const id = conversationAgentId(conversation)
  if (id === undefined) {
    const info = matchAssistantIdentity(conversation, locale, custom, extensions)
    // Worth waiting only while the lists are unread and the conversation carries a preset payload
    // to match.
    return { info, isLoading: !info && !known && presetPayload(conversation).hasPayload }
  }
  // Stored ids may carry a prefix: id "x" also finds "builtin-x" among custom ones, or "ext-x"
  // among extensions.
  const named =
    BUILTIN_ASSISTANTS.find((one) => one.id === id) ??
    custom.find((one) => one.id === id || one.id === `builtin-${id}`) ??
    extensions.find((one) => one.id === id || one.id === `ext-${id}`)
  return { info: named && identityOf(named, locale), isLoading: !named && !known }
}
