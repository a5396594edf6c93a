/*
 * Asks the bridge which agents are available when the component mounts, and shows a notice if
 * enough of them are found. A failure is only logged.
 */
import i18next from "i18next"
import { useEffect } from "react"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import { showSuccess } from "#interface/foundation/links/showError.ts"

/** Tells the user once that several agents answer beside ours. */
export function useMultiAgentNotice(): void {
  useEffect(() => {
    announceAgents().catch((error: unknown) => console.error("Multi-agent detection failed:", error))
  }, [])
}

async function announceAgents(): Promise<void> {
  const answer = await ipcBridge.agentConversation.getAvailableAgents.invoke()
  // An unsuccessful answer counts as no agents.
  const others = answer.success ? (answer.data ?? []).filter(({ backend }) => backend !== "orvel") : []
  // One agent beside "orvel" isn't enough; it takes two.
  if (others.length > 1) await showSuccess(i18next.t("conversation.welcome.multiAgentModeEnabled"))
}
