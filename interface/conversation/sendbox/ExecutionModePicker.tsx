/*
 * Shows the current mode on a button that opens a panel with a slider and a button for each mode.
 * Both report through `onChange`, and the value stays with the parent. The browser opens and
 * closes the panel by itself; the toggle event copies this into `isOpen`, whose effect then places
 * the panel, focuses the slider and follows scrolling and resizing.
 */
import { ChevronUp } from "lucide-react"
import { useEffect, useId, useRef, useState } from "react"
import { EXECUTION_MODES, type ExecutionMode } from "#common/conversation/executionModes.ts"
import "./executionModePicker.css"

/**
 * The order of the keys is the slider's scale: position 0 is the first key, so reordering them
 * moves the modes along it.
 */
const MODES = Object.keys(EXECUTION_MODES) as ExecutionMode[]
/**
 * In pixels. It serves only to place the panel: one drawn wider could pass the right margin.
 */
const WIDTH = 240
const MARGIN = 12
const GAP = 6

interface ExecutionModePickerProps {
  value: ExecutionMode
  onChange(mode: ExecutionMode): void
  disabled?: boolean
}

/** How long the agent may think. */
export function ExecutionModePicker({ value, onChange, disabled = false }: ExecutionModePickerProps) {
  const trigger = useRef<HTMLButtonElement>(null)
  const panel = useRef<HTMLDivElement>(null)
  const slider = useRef<HTMLInputElement>(null)
  const panelId = useId()
  const [isOpen, setOpen] = useState(false)
  const { label, description } = EXECUTION_MODES[value]

  useEffect(() => {
    // Disabling the trigger does not close a panel already open, where the mode could still be
    // changed. The optional call allows for browsers without popovers.
    if (disabled) panel.current?.hidePopover?.()
  }, [disabled])
  useEffect(() => {
    if (!isOpen) return
    // Both elements are drawn even while the panel is closed, so the refs are set by the time this
    // runs.
    const follow = () => place(panel.current!, trigger.current!)
    follow()
    slider.current!.focus()
    window.addEventListener("resize", follow)
    // Captured, because the scrolling of an inner element does not bubble up to the document.
    document.addEventListener("scroll", follow, true)
    return () => {
      window.removeEventListener("resize", follow)
      document.removeEventListener("scroll", follow, true)
    }
  }, [isOpen])

  return (
    <>
      <button
        ref={trigger}
        type="button"
        className="mode-trigger"
        title={
          disabled ? "Mode conservé pendant le travail en cours" : "Choisir le niveau de réflexion de Orvel"
        }
        aria-expanded={isOpen}
        disabled={disabled}
        popoverTarget={panelId}
      >
        <strong>Orvel</strong> {label}
        <ChevronUp aria-hidden size={14} strokeWidth={2} />
      </button>
      {/* The browser closes it on Escape and on a press elsewhere, and gives the focus back. */}
      <div
        ref={panel}
        id={panelId}
        popover="auto"
        role="dialog"
        aria-label="Niveau de réflexion de Orvel"
        className="mode-panel"
        onToggle={({ newState }) => setOpen(newState === "open")}
      >
        <input
          ref={slider}
          type="range"
          min={0}
          max={MODES.length - 1}
          step={1}
          value={MODES.indexOf(value)}
          aria-label="Niveau de réflexion"
          aria-valuetext={label}
          onChange={(event) => onChange(MODES[event.target.valueAsNumber]!)}
        />
        <div className="mode-names">
          {MODES.map((mode) => (
            <button
              key={mode}
              type="button"
              title={EXECUTION_MODES[mode].description}
              aria-pressed={mode === value}
              onClick={() => onChange(mode)}
            >
              {EXECUTION_MODES[mode].label}
            </button>
          ))}
        </div>
        <p aria-live="polite">{description}</p>
        <small>Le niveau d’effort est directement corrélé à la consommation de crédits.</small>
      </div>
    </>
  )
}

/** Above the trigger, within the window. */
function place({ style }: HTMLElement, trigger: HTMLElement): void {
  const { left, top } = trigger.getBoundingClientRect()
  style.left = `${panelLeft(left, window.innerWidth)}px`
  style.bottom = `${window.innerHeight - top + GAP}px`
}

export function panelLeft(triggerLeft: number, windowWidth: number): number {
  // In a window of 1000 the limit is 1000 - 240 - 12 = 748: a trigger at 900 gives 748, one at 300
  // gives 300 and one at 5 gives 12. The left margin is applied last and wins in a narrow window:
  // a width of 200 gives 12, not -52.
  return Math.max(MARGIN, Math.min(triggerLeft, windowWidth - WIDTH - MARGIN))
}
