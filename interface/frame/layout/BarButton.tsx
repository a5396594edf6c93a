import type { LucideIcon } from "lucide-react"

interface BarButtonProps {
  label: string
  Icon: LucideIcon
  disabled?: boolean
  /** For a button that opens and closes a part of the window. */
  expanded?: boolean
  onClick(): void
}

export function BarButton({ label, Icon, disabled, expanded, onClick }: BarButtonProps) {
  return (
    <button
      type="button"
      className="frame-icon-button"
      aria-label={label}
      title={label}
      aria-expanded={expanded}
      disabled={disabled}
      onClick={onClick}
    >
      <Icon aria-hidden size={18} strokeWidth={1.75} />
    </button>
  )
}
