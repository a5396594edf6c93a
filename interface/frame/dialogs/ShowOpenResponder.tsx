/*
 * Receives requests for a file or folder, shows the browser for the current one and sends the
 * answer back under the request's id.
 */
import { useEffect, useState } from "react"
import type { ShowOpenRequest } from "#interface/foundation/bridge/channelRecords.ts"
import { showOpenCallback, showOpenRequests } from "#interface/foundation/bridge/showOpenRequests.ts"
import { DirectoryBrowserModal } from "./DirectoryBrowserModal.tsx"

/**
 * When both files and folders are allowed, folders win unless isFileMode is set.
 */
export function asksForFiles({ isFileMode, properties = [] }: ShowOpenRequest): boolean {
  return isFileMode === true || (properties.includes("openFile") && !properties.includes("openDirectory"))
}

/** Answers the pages that ask for files or folders of the serving host. */
export function ShowOpenResponder() {
  const [request, setRequest] = useState<ShowOpenRequest & { id: string }>()
  useEffect(() => showOpenRequests.on(setRequest), [])
  if (!request) return null

  // Cancelling answers as well, with undefined paths, and the dialog then closes.
  const answer = (paths?: string[]) => {
    window.__emitBridgeCallback?.(showOpenCallback(request.id), paths)
    setRequest(undefined)
  }
  return (
    <DirectoryBrowserModal
      key={request.id}
      isFileMode={asksForFiles(request)}
      onConfirm={answer}
      onCancel={() => answer()}
    />
  )
}
