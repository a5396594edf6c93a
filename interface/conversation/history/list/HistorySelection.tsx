/*
 * Draws the bar that switches batch mode on and off and, while it is on, shows the count with the
 * buttons for selecting all and deleting. It holds no state: the parent passes the mode and the
 * count, and each button only calls back.
 */
import { CheckCheck, ListChecks, Trash2, X } from "lucide-react"
import { useTranslation } from "react-i18next"

interface HistorySelectionProps {
  batchMode: boolean
  count: number
  /**
   * Changes only the label of the toggle button, from select all to cancel; the click calls
   * onToggleAll in both cases.
   */
  allSelected: boolean
  /**
   * Receives the mode wanted, the opposite of the current one.
   */
  onBatchModeChange(batchMode: boolean): void
  onToggleAll(): void
  onDelete(): void
}

/** Begins and ends the choice of several conversations, and deletes them together. */
export function HistorySelection(props: HistorySelectionProps) {
  const { batchMode, count, allSelected, onBatchModeChange, onToggleAll, onDelete } = props
  const { t } = useTranslation()
  // Icon and text change with the mode, and aria-pressed tells the same to a screen reader. The
  // count below has the role status, so its changes are announced too.
  const ToggleIcon = batchMode ? X : ListChecks
  return (
    <div className="history-selection">
      <button
        type="button"
        className="history-select"
        aria-pressed={batchMode}
        onClick={() => onBatchModeChange(!batchMode)}
      >
        <ToggleIcon aria-hidden size={14} strokeWidth={1.75} />
        {batchMode ? "Terminer la sélection" : "Sélectionner des discussions"}
      </button>
      {batchMode && (
        <div className="history-batch">
          <p role="status">{t("conversation.history.selectedCount", { count })}</p>
          <button type="button" className="history-select" onClick={onToggleAll}>
            <CheckCheck aria-hidden size={14} strokeWidth={1.75} />
            {allSelected ? t("common.cancel") : t("conversation.history.selectAll")}
          </button>
          <button type="button" className="history-select history-danger" onClick={onDelete}>
            <Trash2 aria-hidden size={14} strokeWidth={1.75} />
            {t("conversation.history.batchDelete")}
          </button>
        </div>
      )}
    </div>
  )
}
