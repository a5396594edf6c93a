import { setTimeout as wait } from "node:timers/promises"
import type { ProtocolConnection } from "./protocolConnection.ts"

const RETRY_MS = 300

/** A page that is told to close just as it arrives at another address stays open: it is told again until it is gone. */
export async function closeTarget(connection: ProtocolConnection, targetId: string): Promise<void> {
  try {
    for (;;) {
      await connection.send("Target.closeTarget", { targetId })
      await wait(RETRY_MS, undefined, { ref: false })
    }
  } catch {
    // Neither the page nor perhaps its browser is there any more.
  }
}
