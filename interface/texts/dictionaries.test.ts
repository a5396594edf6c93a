/*
 * Keeps the French and English dictionaries parallel: the same groups, the same keys with the same
 * placeholders, and the expected number of texts in each group.
 */
import { expect, test } from "vitest"
import { dictionary as english } from "./english/dictionary.ts"
import { dictionary as french } from "./french/dictionary.ts"

/**
 * Adding or removing a text means changing its group's number. The order of the groups counts too,
 * as it is compared with that of both dictionaries.
 */
const TEXTS_OF_GROUP = {
  common: 81,
  update: 23,
  login: 26,
  register: 33,
  fileSelection: 4,
  preview: 90,
  conversation: 148,
  settings: 826,
  messages: 39,
  mcp: 62,
  acp: 6,
  codex: 96,
  tools: 15,
  gemini: 3,
  cron: 33,
  email: 16,
  starOffice: 34,
  agent: 24,
}

interface Entry {
  key: string
  text: string
}

/**
 * Flattens nested groups into dotted keys: `{ mode: { a: "x" } }` under "gemini" gives the key
 * "gemini.mode.a".
 */
function entriesOf(value: unknown, key: string): Entry[] {
  if (typeof value === "string") return [{ key, text: value }]
  return Object.entries(value as object).flatMap(([name, inner]) => entriesOf(inner, `${key}.${name}`))
}

/** What a translation must share with the other one: its key, and the values that its callers give. */
const outline = ({ key, text }: Entry) => [key, ...(text.match(/{{\w+}}/g) ?? []).sort()].join(" ")

test("both languages hold the same groups", () => {
  const groups = Object.keys(TEXTS_OF_GROUP)
  expect([Object.keys(french), Object.keys(english)]).toEqual([groups, groups])
})

test.each(Object.entries(TEXTS_OF_GROUP))("`%s` has its %i texts in both languages", (name, count) => {
  const group = name as keyof typeof TEXTS_OF_GROUP
  const [inFrench, inEnglish] = [entriesOf(french[group], group), entriesOf(english[group], group)]
  // The order of keys must match, but placeholders are sorted first, so a sentence may use them in
  // its own order.
  expect(inEnglish.map(outline)).toEqual(inFrench.map(outline))
  expect(inFrench).toHaveLength(count)
  // Texts made only of spaces count as missing.
  expect([...inFrench, ...inEnglish].filter(({ text }) => !text.trim())).toEqual([])
})
