/*
 * Searches past messages as the user types and opens the conversation at the chosen message. The
 * raw text lives in `query`; `useKeyword` turns it into a settled keyword, and only that drives
 * `useConversationSearch`. Without a keyword the recent ones are suggested, with one there is a
 * waiting sign, a note that nothing was found, or the results. Scrolling near the end of the
 * results asks for the next page.
 */
import { LoaderCircle, Search, X } from "lucide-react"
import { useEffect, useRef, useState } from "react"
import { useTranslation } from "react-i18next"
import { highlightKeyword } from "#interface/foundation/conversations/historySearch.tsx"
import { formatDateTimeFr } from "#interface/foundation/state/formatDateTimeFr.ts"
import { FrameDialog } from "#interface/frame/dialogs/FrameDialog.tsx"
import { ConversationAvatar } from "../../agents/ConversationAvatar.tsx"
import { moveByArrows } from "../moveByArrows.ts"
import { useOpenConversation } from "../useOpenConversation.ts"
import { readRecentKeywords, rememberKeyword } from "./recentKeywords.ts"
import { searchSnippet } from "./searchSnippet.ts"
import { useConversationSearch, type FoundMessage } from "./useConversationSearch.ts"
import "./search.css"

/**
 * Each change of the trimmed text starts this wait again, so quick typing leads to one search and
 * not one per letter.
 */
const KEYWORD_DELAY_MS = 250
/** Further results are read before the last ones are in sight. */
const LOAD_MORE_PX = 48

interface ConversationSearchModalProps {
  close(): void
  /** A result was opened. */
  onConversationSelect(): void
}

export function ConversationSearchModal({ close, onConversationSelect }: ConversationSearchModalProps) {
  const { t } = useTranslation()
  const [query, setQuery] = useState("")
  const keyword = useKeyword(query)
  const { items, isLoading, isLoadingMore, loadMore } = useConversationSearch(keyword)
  const openConversation = useOpenConversation()
  const input = useRef<HTMLInputElement>(null)
  // Used by the suggestions and the clear button. Both disappear once pressed, so the focus is put
  // back in the field instead of being lost with them.
  const search = (text: string) => {
    setQuery(text)
    input.current!.focus()
  }

  // The message id goes along as the target, so that the conversation can be opened at the message
  // found and not merely at its end.
  const open = ({ conversation, messageId }: FoundMessage) => {
    close()
    onConversationSelect()
    openConversation(conversation, { targetMessageId: messageId, fromConversationSearch: true })
  }

  return (
    <FrameDialog
      titre={t("conversation.historySearch.title")}
      className="conversation-search"
      closesBeside
      close={close}
    >
      <p className="frame-dialog-note">{t("conversation.historySearch.description")}</p>
      <div
        className="conversation-search-body"
        onKeyDown={(event) => {
          // The field comes first and the results follow in document order: the down arrow leads
          // from the field to the first result, and the up arrow back again. The list is read at
          // each key press because results come and go. From the clear button, which is not a
          // stop, the position is -1 and the down arrow reaches the field.
          const stops = event.currentTarget.querySelectorAll<HTMLElement>("input, [data-result]")
          moveByArrows(event, [...stops])
        }}
      >
        <div className="frame-search">
          <Search aria-hidden size={16} strokeWidth={1.75} />
          <input
            ref={input}
            type="text"
            aria-label={t("conversation.historySearch.placeholder")}
            placeholder={t("conversation.historySearch.placeholder")}
            spellCheck={false}
            value={query}
            onChange={({ target }) => setQuery(target.value)}
          />
          {query && (
            <button type="button" aria-label="Clear search" onClick={() => search("")}>
              <X aria-hidden size={14} strokeWidth={2} />
            </button>
          )}
        </div>
        {!keyword ? (
          <Suggestions choose={search} />
        ) : items.length === 0 ? (
          <p className="conversation-search-state" role="status">
            {isLoading ? (
              <LoaderCircle className="frame-turning" size={22} aria-label="Recherche en cours" />
            ) : (
              t("conversation.historySearch.empty")
            )}
          </p>
        ) : (
          <div
            className="conversation-search-results"
            onScroll={({ currentTarget: { scrollHeight, scrollTop, clientHeight } }) => {
              // What is left below the visible part: with a height of 1000, 400 of it visible and
              // 560 scrolled past, 40 remain and the next page is asked for. Scroll events come in
              // quick succession; `loadMore` itself ignores those that arrive while a page is
              // loading.
              if (scrollHeight - scrollTop - clientHeight < LOAD_MORE_PX) void loadMore()
            }}
          >
            {items.map((item) => (
              <Result key={item.messageId} item={item} keyword={keyword} open={open} />
            ))}
            {isLoadingMore && (
              <p className="conversation-search-more">
                <LoaderCircle aria-hidden className="frame-turning" size={14} />
                {t("conversation.historySearch.loadingMore")}
              </p>
            )}
          </div>
        )}
      </div>
      <button
        type="button"
        className="frame-icon-button conversation-search-close"
        aria-label="Close"
        onClick={close}
      >
        <X aria-hidden size={18} strokeWidth={1.75} />
      </button>
    </FrameDialog>
  )
}

/** What is searched for once the user stops typing; each is offered again the next time. */
function useKeyword(query: string): string {
  const [keyword, setKeyword] = useState("")
  // Trimmed before it becomes the effect's dependency, so a space typed at the end neither
  // restarts the wait nor searches again.
  const wanted = query.trim()
  useEffect(() => {
    const timer = setTimeout(
      () => {
        // An emptied field gets here without the delay, so the suggestions return at once, and the
        // empty text is not remembered.
        setKeyword(wanted)
        if (wanted) rememberKeyword(wanted)
      },
      wanted ? KEYWORD_DELAY_MS : 0,
    )
    // Runs on a new text and on closing: a keyword abandoned before its wait is over is neither
    // searched nor remembered.
    return () => clearTimeout(timer)
  }, [wanted])
  return keyword
}

function Suggestions({ choose }: { choose(keyword: string): void }) {
  const { t } = useTranslation()
  // Read while rendering and not kept in state, so a keyword just searched for is already among
  // them when the field is cleared.
  const keywords = readRecentKeywords()
  return (
    <div className="conversation-search-state">
      <p>{t("conversation.historySearch.idle")}</p>
      {keywords.length > 0 && (
        <div className="conversation-search-recent">
          {keywords.map((keyword) => (
            <button key={keyword} type="button" onClick={() => choose(keyword)}>
              {keyword}
            </button>
          ))}
        </div>
      )}
    </div>
  )
}

interface ResultProps {
  item: FoundMessage
  keyword: string
  open(item: FoundMessage): void
}

/**
 * Markup is taken out before the snippet is cut, so that its signs use up none of the length and
 * the keyword is located in the very text that gets highlighted.
 */
function Result({ item, keyword, open }: ResultProps) {
  const { t } = useTranslation()
  const { conversation, messageCreatedAt, previewText } = item
  return (
    <button type="button" data-result className="conversation-search-result" onClick={() => open(item)}>
      <span className="conversation-search-head">
        <ConversationAvatar conversation={conversation} />
        <strong>{conversation.name || t("conversation.historySearch.untitled")}</strong>
        <time>{formatDateTimeFr(messageCreatedAt || null)}</time>
      </span>
      <span className="conversation-search-snippet">
        {highlightKeyword(searchSnippet(withoutMarkup(previewText), keyword), keyword)}
      </span>
    </button>
  )
}

/** An answer is written in markdown: of its signs, none is left that would be read as noise on one line. */
function withoutMarkup(text: string): string {
  // Bold signs and backticks vanish without a gap, since they touch the words; table bars, and
  // heading signs or table rules standing between spaces, become a space. "a | **b** ## c" turns
  // into words parted by several spaces, which `searchSnippet` reduces to "a b c".
  return text.replace(/\*\*|`/g, "").replace(/\||(?<= )(#+|:?-{3,}:?)(?= )/g, " ")
}
