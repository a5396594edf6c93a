/** What runs the turns of one conversation; the conversation core makes it. */
export interface ConversationPlatform {
  /** Resolves when the whole turn is over. */
  send(messageId: string, input: string, executionMode?: string): Promise<unknown>
  /** Stops one turn, or every turn with "*". */
  stop(messageId: string): void
  getHistory(): unknown[]
}

/** One platform a conversation, until the working folders change or the user signs out. */
export const conversationPlatformCache = new Map<string, { real: boolean; platform: ConversationPlatform }>()
