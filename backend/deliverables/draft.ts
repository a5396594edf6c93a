import type { TEXT_TYPES } from "#common/deliverables/deliverable.ts"

/** A document as the agent writes it. */
export type Draft =
  /** Stays a text that the user may change; its file is a Word document. */
  | { kind: "text"; title: string; type: (typeof TEXT_TYPES)[number]; markdown: string }
  | { kind: "word"; title: string; markdown: string }
  | { kind: "workbook"; title: string; sheets: Sheet[] }

export interface Sheet {
  name: string
  /** The first row holds the titles of the columns. */
  rows: (string | number | boolean | null)[][]
}
