import type { LocalConversation } from "#interface/foundation/conversations/localConversations.ts"
import { mapAssetUrl } from "#interface/foundation/links/mapAssetUrl.ts"
import { BUILTIN_ASSISTANTS, type Assistant } from "./builtinAssistants.ts"

/** Who answers in a conversation, as the lists show it. */
export interface AgentIdentity {
  name: string
  /** An emoji or the source of an image. */
  logo: string
  isEmoji: boolean
}

/** A conversation that chose skills without an assistant: no table names it, and it shows the product's logo. */
const SKILLS_IDENTITY = "competences"
const DEFAULT_AVATAR = "🤖"

function trimmed(value: unknown): string {
  return typeof value === "string" ? value.trim() : ""
}

function texts(value: unknown): string[] {
  return Array.isArray(value) ? value.map(trimmed).filter(Boolean) : []
}

export function conversationAgentId({ type, extra }: LocalConversation): string | undefined {
  const named = trimmed(extra.presetAssistantId) || trimmed(extra.customAgentId)
  if (named) return named.replace("builtin-", "")
  return type === "orvel" && texts(extra.enabledSkills).length > 0 ? SKILLS_IDENTITY : undefined
}

/** What a conversation carries of its assistant, besides a name. */
export function presetPayload({ extra }: LocalConversation) {
  const rules = trimmed(extra.presetContext) || trimmed(extra.presetRules)
  const enabledSkills = texts(extra.enabledSkills)
  return { rules, enabledSkills, hasPayload: rules !== "" || enabledSkills.length > 0 }
}

/** The assistant whose rules or skills the conversation carries. Ours come first, then the user's, then the others. */
export function matchAssistantIdentity(
  conversation: LocalConversation,
  locale: string,
  custom: readonly Assistant[],
  extensions: readonly Assistant[],
): AgentIdentity | undefined {
  const { rules, enabledSkills } = presetPayload(conversation)
  const heading = normalisedName(headingOf(rules))
  const skills = skillKey(enabledSkills)
  const builtins = BUILTIN_ASSISTANTS.map((one) => ({ ...one, enabledSkills: one.defaultEnabledSkills }))
  for (const assistants of [builtins, custom, extensions]) {
    const titled = assistants.find(
      ({ id, name, nameI18n }) =>
        heading !== "" &&
        [id, name, nameI18n?.["zh-CN"], nameI18n?.["en-US"]].map(normalisedName).includes(heading),
    )
    const skilled = assistants.filter((one) => skills !== "" && skillKey(texts(one.enabledSkills)) === skills)
    const found = titled ?? (skilled.length === 1 ? skilled[0] : undefined)
    if (found) return identityOf(found, locale)
  }
  return undefined
}

export function identityOf({ name, nameI18n, avatar }: Assistant, locale: string): AgentIdentity {
  return {
    name: nameI18n?.[locale] || nameI18n?.["en-US"] || name || DEFAULT_AVATAR,
    ...resolveLogo(avatar),
  }
}

export function resolveLogo(avatar: unknown): Pick<AgentIdentity, "logo" | "isEmoji"> {
  const value = trimmed(avatar)
  const address = mapAssetUrl(value)
  if (
    /\.(?:svg|png|jpe?g|webp|gif)$/i.test(address) ||
    /^(?:https?:|orvel-asset:\/\/|file:\/\/|data:)/.test(address)
  )
    return { logo: address, isEmoji: false }
  return { logo: value || DEFAULT_AVATAR, isEmoji: true }
}

/** Rules begin with the assistant's name: a title, or « You are **Name** ». */
function headingOf(rules: string): string | undefined {
  return /^#\s+(.+)$/m.exec(rules)?.[1] ?? /you are\s+\*\*(.+?)\*\*/i.exec(rules)?.[1]
}

function normalisedName(name = ""): string {
  return name
    .normalize("NFKC")
    .replace(/[*_`>#\s]+/g, " ")
    .trim()
    .toLowerCase()
}

function skillKey(skills: readonly string[]): string {
  return skills.toSorted().join("\n")
}
