/** How the turn of one message ended. */
export interface TurnOutcome {
  /** The agent waits for an answer to this. */
  askUserQuestion: string | null
  /** Why the backend did not take the message; it has then kept nothing of it. */
  refusal?: string
}

/** What runs the turns of one conversation; the conversation core makes it. */
export interface ConversationPlatform {
  /**
   * Resolves when the whole turn is over. The message leaves once `ready` resolves, unless the turn was stopped meanwhile;
   * it rejects as `ready` does.
   */
  send(
    messageId: string,
    input: string,
    executionMode?: string,
    ready?: Promise<unknown>,
  ): Promise<TurnOutcome>
  /** Stops one turn, or every turn with "*". */
  stop(messageId: string): void
  getHistory(): unknown[]
}

/** One platform a conversation, until the user signs out. */
export const conversationPlatformCache = new Map<string, ConversationPlatform>()

/** Nothing that the user started may go on without a way to stop it. */
export function stopEveryConversation(): void {
  for (const platform of conversationPlatformCache.values()) platform.stop("*")
  conversationPlatformCache.clear()
}
