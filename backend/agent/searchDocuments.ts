/*
 * Runs a search while telling the page about it: the call first, progress as new documents are
 * read, then a summary in numbers. The passages themselves go back to the caller, which decides
 * how to present them. A caller that has no callId gets a random one.
 */
import { counted } from "#common/texts/plurals.ts"
import type { Search, SearchAnswer } from "./documents/documentReader.ts"
import type { ProjectDocuments } from "./documents/projectDocuments.ts"
import type { Tell } from "./engine.ts"

/** Searches as one step of the work that the page shows. */
export async function searchDocuments(
  documents: ProjectDocuments,
  search: Search,
  tell: Tell,
  callId: string = crypto.randomUUID(),
): Promise<SearchAnswer> {
  // The same callId goes into all three kinds of event, which ties them together.
  const tool = { callId, name: "search_local_files" }
  const args = { recherche: search.question }
  const titre = "Recherche dans les documents"
  tell({ type: "tool_call", ...tool, titre, detail: search.question, args })
  const found = await documents.search(search, (read, total) =>
    tell({
      type: "tool_progress",
      callId,
      detail: `Lecture des nouveaux documents : ${read + 1} sur ${total}`,
    }),
  )
  const summary = `${counted(found.passages.length, "passage")} dans ${counted(found.searched, "document")}`
  // Reached only when the search succeeds; a failure goes to the caller without a result being
  // told.
  tell({ type: "tool_result", ...tool, summary, detail: summary })
  return found
}
