export interface ChatMessageJump {
  conversationId: string
  /** Either name of the message is enough. */
  messageId?: string
  msgId?: string
  align?: "start" | "center" | "end"
  behavior?: "smooth" | "auto"
}

/** Events on the window that tell every screen to read something again, with what each carries. */
export interface WindowEvents {
  /** A hosted sign-in succeeded or a sign-out ended. */
  "orvel:session": undefined
  /** A call found no access token. */
  "orvel:session-expiree": undefined
  /** The rights read so far were forgotten. */
  "orvel:droits-changes": undefined
  /** This window's active project changed. */
  "orvel:projet-actif": undefined
  /** A project was created, changed or deleted. */
  "orvel:projets-changes": undefined
  "orvel:palette-change": undefined
  "orvel:workspace-expansion-changed": { expandedWorkspaces: string[] }
  "orvel-open-update-modal": { source: string }
  "custom-css-updated": { customCss: string }
  /** The title bar asks the conversation to open or close its files. */
  "orvel-workspace-toggle": undefined
  /** The conversation says whether its files are shown. */
  "orvel-workspace-state": { collapsed: boolean }
  /** The files of the conversation were read. */
  "orvel-workspace-has-files": { hasFiles: boolean; conversationId: string }
  /** The conversation is to show one of its messages. */
  "orvel-chat-message-jump": ChatMessageJump
}

export function dispatchWindowEvent<Name extends keyof WindowEvents>(
  name: Name,
  ...[detail]: WindowEvents[Name] extends undefined ? [] : [detail: WindowEvents[Name]]
): void {
  window.dispatchEvent(new CustomEvent(name, { detail }))
}

/** Answers the function that stops listening. */
export function onWindowEvent<Name extends keyof WindowEvents>(
  name: Name,
  listener: (detail: WindowEvents[Name]) => void,
): () => void {
  const receive = (event: Event) => listener((event as CustomEvent<WindowEvents[Name]>).detail)
  window.addEventListener(name, receive)
  return () => window.removeEventListener(name, receive)
}
