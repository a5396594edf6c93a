import type { ProtocolConnection, ProtocolSession } from "../browser/protocolConnection.ts"

/**
 * The browser shows us every request except those of workers. A worker may therefore read the files beside the page,
 * which are the page's own, and no other file of this machine.
 */
export function guardWorkerFiles(
  connection: ProtocolConnection,
  owner: ProtocolSession,
  pageAddress: string,
): void {
  owner.on("Target.attachedToTarget", ({ sessionId }) => {
    void startGuardedWorker(connection, connection.session(sessionId), pageAddress)
  })
  owner.tell("Target.setAutoAttach", {
    autoAttach: true,
    waitForDebuggerOnStart: true,
    flatten: true,
    filter: [{ type: "worker" }],
  })
}

/** A worker that can't be guarded never starts. */
export async function startGuardedWorker(
  connection: ProtocolConnection,
  worker: ProtocolSession,
  pageAddress: string,
): Promise<void> {
  guardWorkerFiles(connection, worker, pageAddress)
  try {
    await worker.send("Network.enable", { maxTotalBufferSize: 0, maxResourceBufferSize: 0 })
    await worker.send("Network.setBlockedURLs", { urlPatterns: workerFilePatterns(pageAddress) })
    worker.tell("Runtime.runIfWaitingForDebugger")
  } catch (error) {
    console.error("[fichiers] tâche de fond non démarrée :", error)
  }
}

export function workerFilePatterns(pageAddress: string): { urlPattern: string; block: boolean }[] {
  const folder = /^file:\/\/(.*\/)/.exec(pageAddress)?.[1]
  const escaped = folder?.replaceAll(/[\\(){}:*+?]/g, String.raw`\$&`)
  return [
    ...(escaped ? [{ urlPattern: `file://${escaped}*`, block: false }] : []),
    { urlPattern: "file://*/*", block: true },
    { urlPattern: "file:///*", block: true },
  ]
}
