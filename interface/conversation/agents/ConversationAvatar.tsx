/*
 * Draws the round logo, emoji or generic icon that stands for whoever answers a conversation.
 */
import { Bot } from "lucide-react"
import { agentLogo } from "#interface/foundation/brand/agentLogos.ts"
import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import { useConversationAgentInfo } from "./useConversationAgentInfo.ts"

const SIZE = 18

/** Who answers in the conversation: its assistant, else the logo of its agent. */
export function ConversationAvatar({ conversation }: { conversation: LocalConversation }) {
  const { info } = useConversationAgentInfo(conversation)
  // An emoji is text, so it can't go through the image below.
  if (info?.isEmoji) return <span title={info.name}>{info.logo}</span>
  const agent = conversation.type || "agent"
  // The assistant's image wins over the agent's logo; if the result is empty, the icon takes its
  // place, labelled with the agent's type.
  const logo = info?.logo ?? agentLogo(conversation.type)
  if (!logo) return <Bot size={SIZE} aria-label={agent} />
  return (
    <img
      src={logo}
      alt={info?.name ?? `${agent} logo`}
      title={info?.name ?? agent}
      width={SIZE}
      height={SIZE}
      style={{ borderRadius: "50%" }}
    />
  )
}
