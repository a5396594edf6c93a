import { useEffect } from "react"
import { hasDesktopBridge } from "#interface/foundation/bridge/desktopApi.ts"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import { projectOfConversation } from "#interface/foundation/conversations/localConversations.ts"
import {
  isToolMessage,
  notYetSeen,
  useAutoPreviewOfficeFilesEnabled,
} from "#interface/foundation/documents/autoPreview.ts"
import { useOpenProducedFile } from "./useOpenProducedFile.ts"

/** The agent may write several files in a row. */
const TOOLS_REST_MS = 1500
/** A file is opened once it is likely to be whole. */
const FILE_REST_MS = 1000

/** Opens the Office files that the agent writes into the project's folders, as they come. */
export function useAutoPreviewProducedFiles(conversationId: string, workspace: string | undefined): void {
  const isEnabled = useAutoPreviewOfficeFilesEnabled()
  const openProducedFile = useOpenProducedFile()
  useEffect(() => {
    if (!isEnabled || !workspace?.trim() || !conversationId) return undefined
    /** None until the folders could be read: before, nothing tells a new file from an old one. */
    let known: ReadonlySet<string> | undefined
    let lastScan = 0
    let resting: ReturnType<typeof setTimeout>
    const opening = new Map<string, ReturnType<typeof setTimeout>>()

    async function scan(): Promise<void> {
      if (!hasDesktopBridge() || !projectOfConversation(conversationId)) return
      const thisScan = ++lastScan
      const { files, projectId } = await ipcBridge.workspaceOfficeWatch.scan.invoke({
        workspace,
        conversationId,
      })
      if (thisScan !== lastScan) return
      const found = known ? notYetSeen(files, known).filter((path) => !opening.has(path)) : []
      for (const filePath of found)
        opening.set(
          filePath,
          setTimeout(() => {
            opening.delete(filePath)
            openProducedFile({ filePath, projectId, workspace })
          }, FILE_REST_MS),
        )
      known = new Set(files)
    }
    // Without an open folder there is nothing to open, and nobody to tell.
    const scanQuietly = () => void scan().catch(() => undefined)
    const scanSoon = () => {
      clearTimeout(resting)
      resting = setTimeout(scanQuietly, TOOLS_REST_MS)
    }
    scanQuietly()
    const { responseStream, turnCompleted } = ipcBridge.conversation
    const stopListening = [
      responseStream.on((event) => {
        if (event.conversation_id === conversationId && isToolMessage(event)) scanSoon()
      }),
      turnCompleted.on(({ sessionId, status }) => {
        if (sessionId === conversationId && status === "finished") scanSoon()
      }),
    ]
    return () => {
      lastScan = -1
      for (const stop of stopListening) stop()
      clearTimeout(resting)
      for (const timer of opening.values()) clearTimeout(timer)
    }
  }, [isEnabled, workspace, conversationId, openProducedFile])
}
