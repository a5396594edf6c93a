/*
 * Draws an icon, a label and a remove button. It keeps no state: the chip goes only when its
 * owner, told through `onClose`, stops drawing it.
 */
import { X, type LucideIcon } from "lucide-react"

interface ChipProps {
  label: string
  Icon: LucideIcon
  onClose(): void
}

/** Something small that goes with the message. */
export function Chip({ label, Icon, onClose }: ChipProps) {
  return (
    <span className="send-chip" title={label}>
      <Icon aria-hidden size={14} strokeWidth={1.75} />
      <span>{label}</span>
      <button type="button" aria-label={`Retirer ${label}`} onClick={onClose}>
        <X aria-hidden size={13} strokeWidth={2} />
      </button>
    </span>
  )
}
