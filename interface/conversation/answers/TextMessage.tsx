/*
 * Draws one text message: the files it names, its text and its actions. The raw content is cleaned
 * and split into text and files, then shown in one of three ways: plain for the user, a folding
 * code block for an answer that is wholly JSON, or markdown that may be typed out progressively.
 * The typewriter decides how much text shows, and its lag drives both the fading of new words and
 * the typing mark.
 */
import clsx from "clsx"
import { memo, useMemo, useState } from "react"
import { splitAttachedFiles } from "#common/conversation/attachedFiles.ts"
import { STOPPED_ANSWER } from "#common/conversation/runEvents.ts"
import { MarkdownView } from "#interface/foundation/markdown/MarkdownView.tsx"
import { ExpandableBlock } from "../list/ExpandableBlock.tsx"
import type { TextMessage as Message } from "../messages/uiMessage.ts"
import { jsonBlock, parseJsonText, readableText } from "./answerContent.ts"
import { MessageActions } from "./MessageActions.tsx"
import { SentFiles } from "./SentFiles.tsx"
import { useTypewriter } from "./useTypewriter.ts"
import { useTypingMark } from "./useTypingMark.ts"
import "./answers.css"

/**
 * An answer older than this when its row mounts shows whole, without typing.
 */
const FRESH_MS = 10_000
const JSON_HEIGHT = 200

/** Characters still to be revealed: a very fast answer is shown as it comes, since hundreds of words fading at once are heavy. */
const HURRIED_FROM = 600
/**
 * Lower than HURRIED_FROM so that the mode doesn't flicker: a lag of 601 turns it on, and it stays
 * on until the lag falls below 120.
 */
const HURRIED_UNTIL = 120

/** What the user wrote, or what the agent answers, with the files it names. */
export const TextMessage = memo(function TextMessage({
  message,
  workspace,
  isLast,
}: {
  message: Message
  workspace: string | undefined
  /** No text follows it yet: it may still be coming. */
  isLast: boolean
}) {
  const { id, msg_id, position, content, createdAt } = message
  const { text, files } = useMemo(() => splitAttachedFiles(readableText(content.content)), [content.content])
  const isUser = position === "right"
  // What the user wrote is never parsed, so JSON they paste stays as typed.
  const { json, data } = useMemo(() => (isUser ? { data: text } : parseJsonText(text)), [isUser, text])
  // Must stay below the hooks, which have to run in the same order at each render.
  if (content.content.trim() === "") return null
  const shownText = json ? jsonBlock(data) : text
  return (
    <div className={clsx("text-message", isUser && "from-user")}>
      {files.length > 0 && <SentFiles files={files} workspace={workspace} />}
      {isUser ? (
        text && (
          <div className="user-text" data-testid="message-text-content">
            {text}
          </div>
        )
      ) : json ? (
        <div data-testid="message-text-content">
          <ExpandableBlock maxHeight={JSON_HEIGHT}>
            <MarkdownView>{shownText}</MarkdownView>
          </ExpandableBlock>
        </div>
      ) : (
        <AgentText messageKey={msg_id || id} text={text} createdAt={createdAt} isLast={isLast} />
      )}
      <MessageActions
        text={json ? JSON.stringify(data, null, 2) : text}
        files={files}
        createdAt={createdAt}
      />
    </div>
  )
})

function AgentText({
  messageKey,
  text,
  createdAt,
  isLast,
}: {
  /**
   * Key under which the revealed length is remembered, so that a remounted row resumes; the id
   * stands in when msg_id is empty.
   */
  messageKey: string
  text: string
  createdAt: number | undefined
  isLast: boolean
}) {
  // Decided once at mount, so an answer that takes longer than ten seconds doesn't stop typing
  // midway. A missing time counts as fresh.
  const [isFresh] = useState(() => !createdAt || Date.now() - createdAt < FRESH_MS)
  // Whoever stops an answer waits for no more of it: what had come shows at once.
  const isStopped = text.endsWith(STOPPED_ANSWER)
  const shown = useTypewriter({
    enabled: isFresh && isLast && !isStopped,
    messageKey,
    targetContent: text,
  })
  // Length visible at mount: only words after it fade in, not those already read before the row
  // came back.
  const [shownAtFirst] = useState(shown.length)
  const behind = text.length - shown.length
  const [isHurried, setHurried] = useState(false)
  // Set while rendering, so React renders again at once with the new mode; the condition then no
  // longer holds, which ends the loop.
  if (isHurried ? behind < HURRIED_UNTIL : behind > HURRIED_FROM) setHurried(!isHurried)
  const onRef = useTypingMark(behind > 0)
  return (
    <div data-testid="message-text-content">
      <MarkdownView
        onRef={onRef}
        animateAppendFrom={isFresh && !isHurried && !isStopped ? shownAtFirst : undefined}
      >
        {shown}
      </MarkdownView>
    </div>
  )
}
