/** The backend refused to create a conversation; the message is shown to the user as it is. */
export class ConversationRefuseeError extends Error {
  override name = "ConversationRefuseeError"
}
