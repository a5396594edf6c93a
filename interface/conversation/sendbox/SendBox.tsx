/*
 * Joins the text field, the slash and export menus, the input history, the reply quote and the
 * attached pieces into one box. The text and the chosen workspace items belong to the parent, the
 * page snippets to the preview context, and the quote to this component. Edits pass through one
 * function, which keeps the history and the export menu in step before the parent hears of them.
 * Sending folds text, quote and snippets into one string, empties the box, then waits to learn
 * whether it was refused.
 */
import { Code, File, Reply, X } from "lucide-react"
import { useState, type ReactNode, type RefObject } from "react"
import { lastSegment } from "#interface/foundation/files/filePaths.ts"
import { showError } from "#interface/foundation/links/showError.ts"
import { usePreviewContext } from "#interface/foundation/preview/PreviewProvider.tsx"
import { useEventBus, type ReplyQuote } from "#interface/foundation/state/eventBus.ts"
import { useUploadProgress } from "../attachments/uploadProgress.ts"
import { Chip } from "./Chip.tsx"
import { builtinCommands } from "./commands/builtinCommands.ts"
import { CommandMenuPanel } from "./commands/CommandMenuPanel.tsx"
import { useConversationExport } from "./commands/useConversationExport.ts"
import { useSlashCommands } from "./commands/useSlashCommands.ts"
import { composeMessage } from "./composeMessage.ts"
import { useInputHistory } from "./history/useInputHistory.ts"
import { ColouredMentions } from "./mentions/ColouredMentions.tsx"
import { pathOf, type WorkspaceSelectionItem } from "./mentions/selectedItems.ts"
import { useMentionedItems } from "./mentions/useMentionedItems.ts"
import { MessageField } from "./MessageField.tsx"
import { MessageSurface } from "./MessageSurface.tsx"
import { SendButton } from "./SendButton.tsx"
import { useFieldFocus } from "./useFieldFocus.ts"
import "./sendBox.css"

interface SendBoxProps {
  /** Another conversation takes a new box. */
  conversationId: string
  /**
   * Shared with the surface around the field and with the reply event, which puts the focus back
   * into it.
   */
  field: RefObject<HTMLTextAreaElement | null>
  value: string
  onChange(text: string): void
  /** Answers why the message was not taken, once it is known; what was not taken has then come back to the box. */
  onSend(text: string): Promise<string | undefined>
  onStop(): Promise<void>
  /** The agent works. What is sent meanwhile waits for it. */
  loading: boolean
  disabled: boolean
  placeholder: string
  onFilesAdded(paths: string[]): void
  /**
   * Files picked for the message; those the text does not mention are shown as chips above it.
   */
  selectedWorkspaceItems: readonly WorkspaceSelectionItem[]
  onSelectedWorkspaceItemsChange(items: WorkspaceSelectionItem[]): void
  prefix: ReactNode
  tools: ReactNode
  sendButtonPrefix: ReactNode
}

/** Where the user writes in a conversation. */
export function SendBox({
  conversationId,
  field,
  value,
  onChange,
  onSend,
  onStop,
  loading,
  disabled,
  placeholder,
  onFilesAdded,
  selectedWorkspaceItems,
  onSelectedWorkspaceItemsChange,
  prefix,
  tools,
  sendButtonPrefix,
}: SendBoxProps) {
  const { domSnippets, removeDomSnippet, clearDomSnippets } = usePreviewContext()
  // One upload still under way is enough to hold the message back.
  const isUploading = useUploadProgress().activeCount > 0
  // One passage at most: choosing another replaces it.
  const [quote, setQuote] = useState<ReplyQuote>()
  useEventBus("sendbox.reply", (chosen) => {
    setQuote(chosen)
    field.current?.focus()
  })
  useEventBus("sendbox.reply.clear", () => setQuote(undefined))

  const history = useInputHistory(conversationId)
  const exporting = useConversationExport(conversationId)
  // Typing, slash commands and sending all change the text through here. A recalled message does
  // too, since inserting it fires an input event; the history therefore records its place after
  // the insertion, or this call to leave would erase it.
  const change = (text: string) => {
    history.leave()
    // The export menu opens over an emptied box, so an empty text must not close it, while the
    // first character typed does.
    if (text !== "") exporting.closeExportFlow()
    onChange(text)
  }
  // Built anew on each render, so that a command runs with the current loading state.
  const commands = builtinCommands({ conversationId, loading, openExportFlow: exporting.openExportFlow })
  const slash = useSlashCommands(value, commands, change)
  // The export menu wins if a slash is typed while it is still being opened. Whichever menu is
  // shown gets each key before the history does, so the arrows move through the menu first.
  const menu = exporting.menu ?? slash
  const { mentions, unnamed, remove } = useMentionedItems({
    text: value,
    chosen: selectedWorkspaceItems,
    onChange: onSelectedWorkspaceItemsChange,
  })

  // A snippet alone makes a message, but a quote or a chosen file alone does not: blank text with
  // one snippet may go, blank text with only a quote may not.
  const isEmpty = value.trim() === "" && domSnippets.length === 0
  // It also picks the button's gesture: while the agent works, the button stops it unless there is
  // something that may be sent.
  const maySend = !disabled && !isUploading && !isEmpty
  async function send(): Promise<void> {
    // Enter in the field comes here without passing by the button, so the button's disabled state
    // is not enough.
    if (!maySend) return
    console.info("[sendbox]", { event: "submit", loading, inputLength: value.length })
    const text = composeMessage(value, quote?.content, domSnippets)
    // The box is emptied before the wait, not after it, so that what the user types meanwhile is
    // not wiped.
    change("")
    clearDomSnippets()
    setQuote(undefined)
    const refusal = await onSend(text)
    // Undefined means taken. A blank refusal is still a refusal, and gets the general advice about
    // the connection instead of a reason.
    if (refusal === undefined) return
    const reason = refusal.trim() ? ` : ${refusal}` : ". Vérifiez votre connexion, puis réessayez."
    void showError(`Envoi impossible${reason}`)
  }

  return (
    <div className="send-box">
      {menu && <CommandMenuPanel menu={menu} />}
      <MessageSurface
        field={field}
        taker={{ conversationId, onFilesAdded }}
        above={
          <>
            {prefix}
            {quote && (
              <blockquote className="send-quote">
                <Reply aria-hidden size={15} strokeWidth={1.75} />
                <p>{quote.content}</p>
                <button
                  type="button"
                  aria-label="Ne plus répondre à ce passage"
                  onClick={() => setQuote(undefined)}
                >
                  <X aria-hidden size={15} strokeWidth={2} />
                </button>
              </blockquote>
            )}
            {domSnippets.length + unnamed.length > 0 && (
              <div className="send-chips">
                {domSnippets.map(({ id, tag }) => (
                  <Chip key={id} label={tag} Icon={Code} onClose={() => removeDomSnippet(id)} />
                ))}
                {unnamed.map((item) => (
                  <Chip key={pathOf(item)} label={nameOf(item)} Icon={File} onClose={() => remove(item)} />
                ))}
              </div>
            )}
          </>
        }
        tools={tools}
        actions={
          <>
            {sendButtonPrefix}
            <SendButton
              stops={loading && !maySend}
              disabled={!maySend}
              onSend={() => void send()}
              onStop={() => void onStop()}
            />
          </>
        }
      >
        <MessageField
          ref={field}
          minRows={1}
          maxRows={10}
          aria-label={placeholder}
          placeholder={placeholder}
          disabled={disabled}
          value={value}
          onChange={change}
          coloured={mentions.length > 0 ? <ColouredMentions text={value} mentions={mentions} /> : undefined}
          onKey={(event) => menu?.handleKey(event) || history.handleKey(event)}
          onSubmit={() => void send()}
          {...useFieldFocus(conversationId)}
        />
      </MessageSurface>
    </div>
  )
}

/**
 * A plain string is a path and shows its last segment. For an object, an empty relativePath falls
 * through to the name, then to the full path.
 */
function nameOf(item: WorkspaceSelectionItem): string {
  if (typeof item === "string") return lastSegment(item)
  return item.relativePath || item.name || item.path
}
