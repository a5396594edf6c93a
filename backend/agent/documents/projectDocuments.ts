import { join } from "node:path"
import type { Passage } from "./documentIndex.ts"
import type { ListedDocument, Progress, Search, SearchAnswer } from "./documentReader.ts"
import type { Reach } from "./listDocuments.ts"
import { readerHost } from "./readerHost.ts"
import type { Question } from "./readerProcess.ts"

/** The documents that one turn of the agent may read. */
export interface ProjectDocuments {
  /** The names of those that the user attached to the message. */
  attached(): Promise<string[]>
  list(): Promise<ListedDocument[]>
  search(search: Search, progress?: Progress): Promise<SearchAnswer>
  /** Undefined for a name that is not in the list. */
  read(name: string): Promise<Passage[] | undefined>
}

export function projectDocuments(
  environment: NodeJS.ProcessEnv,
  reach: Reach,
  signal: AbortSignal,
): ProjectDocuments {
  const host = readerHost(join(environment.ORVEL_BOITE_NOIRE!, "documents.db"))
  const ask = <Answer>(question: Question, progress?: Progress) =>
    host.ask(question, signal, progress) as Promise<Answer>
  const list = () => ask<ListedDocument[]>({ method: "list", reach })
  return {
    async attached() {
      if (reach.files.length === 0) return []
      return (await list()).filter(({ isAttached }) => isAttached).map(({ name }) => name)
    },
    list,
    search: (search, progress) => ask({ method: "search", reach, search }, progress),
    read: (name) => ask({ method: "read", reach, name }),
  }
}
