import clsx from "clsx"
import { ChevronDown, ChevronRight } from "lucide-react"

interface HistoryHeaderProps {
  /** Names the line to the keyboard. */
  row: string
  label: string
  /** The path of a folder, which its name alone does not tell. */
  path?: string
  isOpen: boolean
  isFocused: boolean
  onToggle(): void
}

/** The title of a section or of a folder, which folds what is below it. */
export function HistoryHeader({ row, label, path, isOpen, isFocused, onToggle }: HistoryHeaderProps) {
  const Chevron = isOpen ? ChevronDown : ChevronRight
  return (
    <button
      type="button"
      className={clsx("history-header", path && "history-folder")}
      data-stop
      data-row={row}
      tabIndex={isFocused ? 0 : -1}
      aria-expanded={isOpen}
      title={path}
      onClick={onToggle}
    >
      <span>{label}</span>
      <Chevron aria-hidden size={14} strokeWidth={1.75} />
    </button>
  )
}
