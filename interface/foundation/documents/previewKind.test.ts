/*
 * Checks that the last extension decides the kind, whatever its case, and that a name without a
 * dot is its own extension.
 */
import { expect, test } from "vitest"
import { previewKindOf } from "./previewKind.ts"

test.each([
  ["CR n°24.v2.PDF", "pdf"],
  ["pdf", "pdf"],
  ["réserves.csv", "excel"],
  ["CCTP.doc", "word"],
  ["Façade.JPEG", "image"],
  ["notes.md", "text"],
  ["plan.dwg", "unknown"],
  ["LISEZMOI", "unknown"],
])("%s is shown as %s", (name, kind) => expect(previewKindOf(name)).toBe(kind))
