/*
 * Checks the pure helpers behind a message: cleaning its text, recognising data, labelling its
 * time and locating its files.
 */
import { expect, test } from "vitest"
import { parseJsonText, readableText } from "./answerContent.ts"
import { messageTimeLabel } from "./messageTimeLabel.ts"
import { workspaceFilePath } from "./workspaceFilePath.ts"

test("an answer shows neither what the model wrote for itself nor the service's notes", () => {
  const text = "<think>Voyons…</think>15 cm.\n[SKILL_SUGGEST]x[/SKILL_SUGGEST]\n⏱️ *Temps de l'étape écoulé*"
  expect(readableText(text)).toBe("15 cm.")
})

// Only whole objects and arrays count, so "12" stays text though it is valid JSON. The link passes
// the test on its first bracket, then fails to parse.
test.each([
  ['{"a":1}', true],
  [" [1, 2]", true],
  ["12", undefined],
  ['"texte"', undefined],
  ["[voir](#/planning)", undefined],
])("%s is data: %s", (text, json) => {
  expect(parseJsonText(text).json).toBe(json)
})

test("the time of another day has its date", () => {
  // Months count from zero: 4 is May.
  const now = new Date(2026, 4, 12, 18)
  expect(messageTimeLabel(new Date(2026, 4, 12, 9, 5).getTime(), now)).toBe("09:05")
  expect(messageTimeLabel(new Date(2026, 4, 11, 9, 5).getTime(), now)).toBe("11/05 09:05")
  expect(messageTimeLabel(undefined, now)).toBeUndefined()
})

// The double slash that opens a network path must survive, while the one made by a trailing
// backslash is collapsed; an absolute path ignores the workspace.
test.each([
  ["./plans/a.pdf", "C:\\Projets\\X\\", "C:/Projets/X/plans/a.pdf"],
  ["plans\\a.pdf", "\\\\serveur\\X", "//serveur/X/plans/a.pdf"],
  ["/plans/a.pdf", "/projets", "/plans/a.pdf"],
  ["plans/a.pdf", undefined, "plans/a.pdf"],
])("%s of %s lies at %s", (path, workspace, place) => {
  expect(workspaceFilePath(path, workspace)).toBe(place)
})
