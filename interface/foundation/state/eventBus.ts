import { EventEmitter } from "eventemitter3"
import { useEffect, type DependencyList } from "react"

export type AgentFamily = "orvel" | "orvelrs" | "codex" | "acp" | "nanobot" | "remote" | "openclaw-gateway"

/** A file or folder of the workspace chosen for the next message. */
export interface SelectedWorkspaceItem {
  path: string
  name: string
  isFile: boolean
  relativePath?: string
}

/** The passage of a message that the user answers. */
export interface ReplyQuote {
  messageId: string
  content: string
  position?: string
}

type AgentEvents = {
  [Name in `${AgentFamily}.selected.file` | `${AgentFamily}.selected.file.append`]: (
    items: SelectedWorkspaceItem[],
  ) => void
} & {
  [Name in `${AgentFamily}.selected.file.clear` | `${AgentFamily}.workspace.refresh`]: () => void
}

/** What screens tell each other within one page. */
export type PageEvents = AgentEvents & {
  "chat.history.refresh": () => void
  "conversation.deleted": (conversationId: string) => void
  "sendbox.fill": (text: string) => void
  "sendbox.reply": (quote: ReplyQuote) => void
  "sendbox.reply.clear": () => void
}

export const eventBus = new EventEmitter<PageEvents>()

/** Answers the function that stops listening. */
export function subscribeEventBus<Name extends keyof PageEvents>(
  name: Name,
  handler: PageEvents[Name],
): () => void {
  const listener = handler as EventEmitter.EventListener<PageEvents, Name>
  eventBus.on(name, listener)
  return () => void eventBus.off(name, listener)
}

/** Listens while the screen is shown, anew each time a dependency changes. */
export function useEventBus<Name extends keyof PageEvents>(
  name: Name,
  handler: PageEvents[Name],
  dependencies: DependencyList = [],
): void {
  // The caller names what its handler depends on, as it does for useEffect itself.
  // eslint-disable-next-line react-hooks/exhaustive-deps
  useEffect(() => subscribeEventBus(name, handler), [name, ...dependencies])
}
