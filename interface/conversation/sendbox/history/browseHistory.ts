import { splitAttachedFiles } from "#common/conversation/attachedFiles.ts"
import { isUserText, type UiMessage } from "../../messages/uiMessage.ts"

/** Where the user is among his earlier messages, the newest being 0, and what he had begun to write. */
export interface HistoryPlace {
  position: number
  draft: string
}

/** What the user wrote in the conversation, the newest first, each text once. */
export function pastInputs(list: readonly UiMessage[]): string[] {
  const texts = list.filter(isUserText).map(({ content }) => splitAttachedFiles(content.content).text)
  return [...new Set(texts.toReversed().filter((text) => text.trim() !== ""))]
}

/** The text that a key brings into the box, and the new place; nothing when the key is not for the history. */
export function browseHistory(
  key: string,
  place: HistoryPlace | undefined,
  { inputs, text, isOnFirstLine }: { inputs: readonly string[]; text: string; isOnFirstLine: boolean },
): { text: string; place?: HistoryPlace } | undefined {
  const at = (position: number, draft: string) => ({ text: inputs[position]!, place: { position, draft } })
  if (!place) return key === "ArrowUp" && isOnFirstLine && inputs.length > 0 ? at(0, text) : undefined
  const { position, draft } = place
  if (key === "ArrowUp") return at(Math.min(position + 1, inputs.length - 1), draft)
  if (key === "ArrowDown" && position > 0) return at(position - 1, draft)
  return key === "ArrowDown" || key === "Escape" ? { text: draft } : undefined
}
