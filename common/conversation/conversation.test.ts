/*
 * Checks the title drawn from a first message and the parting of a message from its file paths. "-
 * 1." is all list marks, so nothing is left for a title.
 */
import { expect, test } from "vitest"
import { ATTACHED_FILES_HEADER, splitAttachedFiles } from "./attachedFiles.ts"
import { titleFromText } from "./titleFromText.ts"

test.each([
  ["## 1. Analyse du DCE\nsuite", "Analyse du DCE"],
  ["```\r\n  Où est   le CCTP ?", "Où est le CCTP ?"],
  ["a".repeat(80), "a".repeat(50)],
  ["- 1.", undefined],
  ["", undefined],
])("the title of %j is %j", (text, title) => {
  expect(titleFromText(text)).toBe(title)
})

test("the files of a message are apart from its text", () => {
  const message = `Compare ces plans.\n\n${ATTACHED_FILES_HEADER}\n/plans/rdc.pdf\r\n C:\\Plans\\r+1.pdf\n`
  expect(splitAttachedFiles(message)).toEqual({
    text: "Compare ces plans.",
    files: ["/plans/rdc.pdf", "C:\\Plans\\r+1.pdf"],
  })
  // Without the header the text keeps its final line break; with it, the end is trimmed.
  expect(splitAttachedFiles("Bonjour\n")).toEqual({ text: "Bonjour\n", files: [] })
})
