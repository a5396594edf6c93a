/*
 * Gives the history list a provider bound to one project, and holds the batch mode here so that
 * the list can both read and change it.
 */
import { useState } from "react"
import { ConversationHistoryProvider } from "../ConversationHistoryProvider.tsx"
import ConversationHistory from "./ConversationHistory.tsx"

/** The conversations of one project. */
export function ProjectHistory({ projectId }: { projectId: string }) {
  const [batchMode, setBatchMode] = useState(false)
  return (
    <ConversationHistoryProvider projectId={projectId}>
      <ConversationHistory batchMode={batchMode} onBatchModeChange={setBatchMode} />
    </ConversationHistoryProvider>
  )
}
