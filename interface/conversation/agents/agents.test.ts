/*
 * Checks the path from a chosen agent to creation parameters, then the way back from a stored
 * conversation to the assistant it shows. Model capabilities and avatars are tested beside them,
 * as tables of inputs and results.
 */
import { expect, test } from "vitest"
import { defaultModelSelection } from "#interface/foundation/access/defaultModel.ts"
import { newLocalConversation } from "#interface/foundation/conversations/newLocalConversation.ts"
import { buildConversationCreateParams, type ConversationLaunch } from "./agentBackends.ts"
import { conversationAgentId, matchAssistantIdentity, resolveLogo } from "./agentIdentity.ts"
import { BUILTIN_ASSISTANTS } from "./builtinAssistants.ts"
import { hasModelCapability } from "./modelCapabilities.ts"

const launch = { name: "X", workspace: "/plans", model: defaultModelSelection("sk-secret") }

// In the second case the preset's agent type, not `backend`, sets the family, and so the name of
// the field that carries the rules.
test.each<[Partial<ConversationLaunch>, object]>([
  [{ backend: "codex" }, { type: "acp", extra: { backend: "codex", agentName: "X", customWorkspace: true } }],
  [
    { backend: "claude", isPreset: true, presetAgentType: "gemini", presetResources: { rules: "# A" } },
    { type: "orvel", extra: { presetRules: "# A" } },
  ],
  [
    { backend: "remote", customAgentId: "r" },
    { type: "remote", extra: { remoteAgentId: "r" } },
  ],
])("a conversation for %j is asked as %j, without the model's key", (changes, expected) => {
  const params = buildConversationCreateParams({ backend: "orvel", ...launch, ...changes })
  expect(params).toMatchObject(expected)
  // Searches the whole serialised result, so a key copied into `extra` would fail too.
  expect(JSON.stringify(params)).not.toContain("sk-secret")
})

// The answer has three states: undefined means neither yes nor no is known for that model.
test.each([
  ["GPT-4o Mini", "function_calling", true],
  ["o1-mini", "function_calling", false],
  ["text-embedding-3", "excludeFromPrimary", true],
  ["claude-sonnet-4-6", "function_calling", undefined],
] as const)("%s, %s: %s", (model, capability, expected) => {
  expect(hasModelCapability(model, capability)).toBe(expected)
})

const [builtin] = BUILTIN_ASSISTANTS
// The heading may stand below the first line, and its asterisks and capitals don't count. Skills
// match in any order but only as a full set: reversing them still finds the assistant, leaving one
// out doesn't.
test.each([
  [{ presetRules: "Règles\n# **Orvel**\n" }, "Orvel"],
  [{ presetContext: "You are **le métreur**, …" }, "Le métreur"],
  [{ enabledSkills: builtin!.defaultEnabledSkills.toReversed() }, "Orvel"],
  [{ enabledSkills: builtin!.defaultEnabledSkills.slice(1) }, undefined],
])("the assistant of %j is %s", (extra, name) => {
  const record = newLocalConversation("c", "c", 1)
  // Merges over the new record's own `extra`, so its other fields stay in place.
  const conversation = { ...record, extra: { ...record.extra, ...extra } }
  const custom = [{ id: "m", name: "Le métreur", avatar: "📐" }]
  expect(matchAssistantIdentity(conversation, "fr-FR", custom, [])?.name).toBe(name)
  expect(
    conversationAgentId({ ...conversation, extra: { ...extra, presetAssistantId: "builtin-moex" } as never }),
  ).toBe("moex")
})

// An image is recognised by its extension, in either case, or by its scheme even without an
// extension. A blank avatar becomes the default emoji.
test.each([
  ["🏗️", true],
  ["https://orvel.test/logo", false],
  ["logo.SVG", false],
  [" ", true],
])("the avatar %j is a character: %s", (avatar, isEmoji) => {
  expect(resolveLogo(avatar).isEmoji).toBe(isEmoji)
})
