/*
 * Polls the backend each minute for the number of files still waiting to be uploaded, and shows a
 * banner while there are some. The first reading starts on mount, without waiting for the timer.
 */
import { CloudUpload } from "lucide-react"
import { useEffect, useState } from "react"
import { authFetch } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"
import { pendingUploadsText } from "./pendingUploads.ts"

const PENDING_UPLOADS_POLL_MS = 60_000

export function PendingUploadsBanner() {
  const count = usePendingUploads()
  if (count <= 0) return null
  return (
    <p className="frame-banner" role="status" data-testid="transferts-en-attente">
      <CloudUpload aria-hidden size={16} strokeWidth={1.75} />
      {pendingUploadsText(count)}
    </p>
  )
}

function usePendingUploads(): number {
  const [count, setCount] = useState(0)
  useEffect(() => {
    // Stops an answer that arrives after unmounting from setting the state.
    let left = false
    const read = async () => {
      try {
        const response = await authFetch(`${backendBaseUrl}/api/stockage/etat`)
        // A refused request yields no number, so the last known count stays on screen.
        const { enAttente } = (response.ok ? await response.json() : {}) as { enAttente?: unknown }
        if (!left && typeof enAttente === "number") setCount(enAttente)
      } catch {
        // The next reading tells.
      }
    }
    void read()
    const timer = setInterval(read, PENDING_UPLOADS_POLL_MS)
    return () => {
      left = true
      clearInterval(timer)
    }
  }, [])
  return count
}
