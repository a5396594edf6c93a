import type { MailBridges } from "#mail-bridges/index.ts"
import { errorMessage } from "../errorMessage.ts"

/**
 * Lets the backend reach the user's mailboxes. The application runs without mail when the bridges cannot be loaded, and
 * one bridge doesn't wait for the other.
 */
export async function startMailBridges(
  load: () => Promise<MailBridges>,
  capability: string,
): Promise<MailBridges | null> {
  let bridges: MailBridges
  try {
    bridges = await load()
  } catch (error) {
    console.warn(`[mail] bridges indisponibles (bundle absent) : ${errorMessage(error)}`)
    return null
  }
  try {
    bridges.configureMailCapability(capability)
    bridges.startGmailBridge()
    console.log("[mail] bridge Gmail démarré (127.0.0.1:4848)")
  } catch (error) {
    console.error(`[mail] bridge Gmail non démarré: ${errorMessage(error)}`)
  }
  try {
    bridges.startOutlookBridge()
    console.log("[mail] bridge Outlook démarré (127.0.0.1:4849)")
  } catch (error) {
    console.error(`[mail] bridge Outlook non démarré: ${errorMessage(error)}`)
  }
  return bridges
}

export function stopMailBridges(bridges: MailBridges | null): void {
  try {
    bridges?.stopGmailBridge()
    bridges?.stopOutlookBridge()
  } catch (error) {
    console.error(`[mail] arrêt des bridges: ${errorMessage(error)}`)
  }
}
