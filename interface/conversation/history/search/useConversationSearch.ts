/*
 * Runs the message search for a keyword and gathers its pages into one list. The first page is
 * read whenever the keyword changes, and later ones when the caller asks through `loadMore`.
 * Results are stored with the keyword they answer, and comparing it with the present one tells
 * whether a search is still under way.
 */
import { useEffect, useState } from "react"
import type { ConversationSearchAnswer } from "#interface/foundation/bridge/channelRecords.ts"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import { HISTORY_SEARCH_PAGE_SIZE } from "#interface/foundation/conversations/historySearch.tsx"

export type FoundMessage = ConversationSearchAnswer["items"][number]

interface Found extends Pick<ConversationSearchAnswer, "items" | "page" | "hasMore"> {
  /** What they answer to: a later question may be under way. */
  keyword: string
}

const NOTHING: Found = { keyword: "", items: [], page: 0, hasMore: false }

async function readPage(keyword: string, page: number): Promise<ConversationSearchAnswer | undefined> {
  try {
    const question = { keyword, page, pageSize: HISTORY_SEARCH_PAGE_SIZE }
    return await ipcBridge.database.searchConversationMessages.invoke(question)
  } catch (error) {
    console.error("[ConversationSearchPopover] Search failed:", error)
    return undefined
  }
}

/** The messages that hold the keyword, page by page. The results before stay until those of a new keyword are there. */
export function useConversationSearch(keyword: string) {
  const [found, setFound] = useState(NOTHING)
  const [isLoadingMore, setLoadingMore] = useState(false)

  useEffect(() => {
    if (!keyword) return
    let isOvertaken = false
    void readPage(keyword, 0).then((answer) => {
      // A failed search has no `answer`, which leaves an empty result under the new keyword: the
      // waiting ends and nothing is listed.
      if (!isOvertaken) setFound({ ...NOTHING, ...answer, keyword })
    })
    // Answers can arrive out of order; one for a keyword since replaced is dropped.
    return () => void (isOvertaken = true)
  }, [keyword])

  const isLoading = keyword !== found.keyword
  async function loadMore() {
    if (isLoading || isLoadingMore || !found.hasMore) return
    setLoadingMore(true)
    const answer = await readPage(keyword, found.page + 1)
    setLoadingMore(false)
    // The page is added only if the results are still those it continues; a new keyword's results
    // may have replaced them during the wait. After a failure `page` is unchanged, so the next
    // call asks for the same page again.
    setFound((now) =>
      now === found && answer ? { ...answer, keyword, items: [...now.items, ...answer.items] } : now,
    )
  }
  return { items: keyword ? found.items : [], isLoading, isLoadingMore, loadMore }
}
