/** The name of a record made without one. */
export const NEW_CONVERSATION_NAME = "Nouvelle conversation"
/** The name the pages give a conversation they open; it alone asks for a title drawn from the first message. */
export const NEW_DISCUSSION_NAME = "Nouvelle discussion"
/** The title under which the backend first hears of a conversation. */
export const FIRST_BACKEND_TITLE = "Brisal"
/** The name of a conversation that the backend keeps without a title. */
export const UNTITLED_CONVERSATION_NAME = "Conversation"

const PLACEHOLDER_TITLES: readonly string[] = ["", FIRST_BACKEND_TITLE, NEW_CONVERSATION_NAME]
const PLACEHOLDER_BEGINNINGS = ["Conversation ", "Analyse — ", "Discussion — "]

/** Whether a title says nothing of the conversation, and gives way to the one the backend finds. */
export function isPlaceholderTitle(title: string | null | undefined): boolean {
  const text = (title ?? "").trim()
  return (
    PLACEHOLDER_TITLES.includes(text) ||
    PLACEHOLDER_BEGINNINGS.some((beginning) => text.startsWith(beginning))
  )
}
