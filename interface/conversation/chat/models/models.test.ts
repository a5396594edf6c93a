/*
 * Checks which model a new conversation takes, which errors count as an exhausted quota, and which
 * model then takes over. The cases share two small providers that both offer « gemini-pro », so a
 * match by name alone can be told from a match by provider.
 */
import { expect, test } from "vitest"
import { defaultModelRecord } from "#interface/foundation/access/defaultModel.ts"
import { pickDefaultModel } from "./defaultModel.ts"
import { isQuotaError, pickFallbackModel } from "./quotaFallback.ts"

/**
 * Later fields win: the id and models given here replace those of the default record.
 */
const provider = (id: string, ...model: string[]) => ({ ...defaultModelRecord(), id, model })
const one = provider("un", "gemini-pro", "gemini-flash", "gemini-flash-lite", "dall-e-3")
const two = provider("deux", "claude-3", "gemini-pro")

// A stored choice counts only while it is offered; a withdrawn model, or « dall-e-3 », which may
// not drive a conversation, falls back to the first offer. A bare string matches by name in any
// provider.
test.each([
  [undefined, "un gemini-pro"],
  [{ id: "deux", useModel: "gemini-pro" }, "deux gemini-pro"],
  [{ id: "deux", useModel: "retiré" }, "un gemini-pro"],
  [{ id: "un", useModel: "dall-e-3" }, "un gemini-pro"],
  ["claude-3", "deux claude-3"],
])("a new conversation whose stored model is %j takes %s", (stored, expected) => {
  const { id, useModel } = pickDefaultModel([one, two], stored)!
  expect(`${id} ${useModel}`).toBe(expected)
})

// The word « quota » is not enough, alone or beside a 403, and a value that is not text never
// counts.
test.each([
  ["Quota exceeded (429)", true],
  ["RESOURCE_EXHAUSTED: rate limit", true],
  ["quota", false],
  ["error 403: quota limit", false],
  [{ quota: 429 }, false],
])("%j says that the model has no more to give: %s", (text, expected) => {
  expect(isQuotaError(text)).toBe(expected)
})

test("the lightest model left takes over, of the same provider", () => {
  const current = { ...one, useModel: "gemini-pro" }
  // « deux » comes first in the list on purpose: its models must not be picked, even once the
  // lighter ones of « un » are used up.
  const next = (...exhausted: string[]) => pickFallbackModel([two, one], current, new Set(exhausted))?.model
  expect([next(), next("gemini-flash-lite"), next("gemini-flash-lite", "gemini-flash")]).toEqual([
    "gemini-flash-lite",
    "gemini-flash",
    undefined,
  ])
})
