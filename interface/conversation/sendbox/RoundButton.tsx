/*
 * Draws a round button with an icon, whose label serves as both tooltip and accessible name.
 */
import clsx from "clsx"
import { LoaderCircle, type LucideIcon } from "lucide-react"
import type { ComponentProps } from "react"

interface RoundButtonProps extends ComponentProps<"button"> {
  label: string
  Icon: LucideIcon
  /** For the one gesture that matters. */
  full?: boolean
  /** It turns, and takes no press. */
  busy?: boolean
}

/**
 * The remaining props are spread before className and disabled, so a caller cannot replace those
 * two, and a busy button stays disabled whatever disabled says.
 */
export function RoundButton({ label, Icon, full, busy, disabled, ...button }: RoundButtonProps) {
  const Shown = busy ? LoaderCircle : Icon
  return (
    <button
      type="button"
      title={label}
      aria-label={label}
      {...button}
      className={clsx("round-button", full && "round-button-full")}
      disabled={disabled || busy}
    >
      <Shown aria-hidden size={18} strokeWidth={2} className={clsx(busy && "frame-turning")} />
    </button>
  )
}
