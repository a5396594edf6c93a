import { searchTerms } from "../documents/searchTerms.ts"
import type { Engine } from "../engine.ts"
import { searchDocuments } from "../searchDocuments.ts"
import { describeDocuments, presentPassages } from "./presentPassages.ts"

const CANDIDATES = 12

/** Answers without a model: the passages of the documents that speak of the question, and where they stand. */
export const searchEngine: Engine = async ({ message, documents }, tell) => {
  tell({ type: "step", step: "context" })
  if (searchTerms(message).length === 0) {
    tell({ type: "token", text: describeDocuments(await documents.list()) })
    return
  }
  const attached = await documents.attached()
  const among = attached.length > 0 ? attached : undefined
  const found = await searchDocuments(documents, { question: message, limit: CANDIDATES, among }, tell)
  tell({ type: "token", text: presentPassages(message, found) })
}
