import { useUploadProgress } from "./uploadProgress.ts"
import "./attachments.css"

/** How far the files on their way have come; nothing when there are none. */
export function UploadProgressBar() {
  const { activeCount, overallPercent } = useUploadProgress()
  if (activeCount === 0) return null
  const label = activeCount > 1 ? `Envoi de ${activeCount} fichiers…` : "Envoi d’un fichier…"
  return (
    <div className="upload-progress">
      <span role="status">{label}</span>
      <span>{overallPercent} %</span>
      <progress aria-label={label} max={100} value={overallPercent} />
    </div>
  )
}
