/*
 * Finds the project that the conversation or meeting in the address belongs to, asking the IPC
 * bridge for the one and the backend for the other. The hook stores each answer with the path it
 * was read for. A failed read settles as null, just like a record without a project.
 */
import { useEffect, useState } from "react"
import { authFetch } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"
import { jsonOrThrow } from "#interface/foundation/access/httpErrors.ts"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import { conversationProjectId } from "#interface/foundation/conversations/localConversations.ts"
import { recordOfPath } from "./projectBarState.ts"

interface FreeMeeting {
  operationId?: string | null
}

async function readRecordProject(path: string): Promise<string | null> {
  const record = recordOfPath(path)
  if (record?.kind === "conversation") {
    const conversation = await ipcBridge.conversation.get.invoke({ id: record.id })
    return (conversation && conversationProjectId(conversation)) || null
  }
  if (record?.kind === "reunion") {
    const response = await authFetch(`${backendBaseUrl}/api/reunion-libre/${encodeURIComponent(record.id)}`)
    // The meeting may come wrapped in reunion or be the body itself; both shapes are accepted.
    const body = await jsonOrThrow<{ reunion?: FreeMeeting } & FreeMeeting>(response)
    return (body.reunion ?? body).operationId ?? null
  }
  return null
}

/** The project of the conversation or free meeting on screen; null until it is read, and when it has none. */
export function useRecordProject(path: string): string | null {
  const [read, setRead] = useState<{ path: string; projectId: string | null }>()
  useEffect(() => {
    if (!recordOfPath(path)) return
    let left = false
    // Once the path has changed or the component is gone, left is true and a late answer is
    // dropped.
    const settle = (projectId: string | null) => left || setRead({ path, projectId })
    readRecordProject(path).then(settle, () => settle(null))
    return () => void (left = true)
  }, [path])
  // Just after a change of path, read still holds the former answer; comparing paths keeps that
  // project off the new page.
  return read?.path === path ? read.projectId : null
}
