/*
 * Draws one button of the sider from plain props and holds no state. The `collapsed` flag moves
 * the label out of the visible text and into `aria-label` and `data-bulle`.
 */
import clsx from "clsx"
import type { LucideIcon } from "lucide-react"
import { BetaBadge } from "./BetaBadge.tsx"

export interface NavEntryProps {
  Icon: LucideIcon
  label: string
  collapsed: boolean
  isActive?: boolean
  disabled?: boolean
  /** Dimmed and smaller. */
  minor?: boolean
  hint?: string
  enDev?: boolean
  mention?: string
  onClick(): void
}

/** One line of the sider: its icon alone once the sider is collapsed, with its name beside it under the pointer. */
export function NavEntry(props: NavEntryProps) {
  const { Icon, label, collapsed, isActive, minor, hint, enDev, mention, onClick } = props
  // An entry in development counts as disabled. Only `aria-disabled` is set and the handler
  // removed: a button with the native attribute could not take the focus that brings up its
  // tooltip.
  const disabled = props.disabled || enDev
  // First match wins: `enDev` hides even a given hint, a disabled entry shows its hint, and the
  // rest show their label.
  const tip = enDev ? "En développement" : disabled && hint ? hint : label
  return (
    <button
      type="button"
      className={clsx("nav-entry", minor && "nav-entry-minor")}
      aria-current={isActive ? "page" : undefined}
      aria-disabled={disabled || undefined}
      aria-label={collapsed ? label : undefined}
      data-bulle={collapsed || enDev ? tip : undefined}
      title={collapsed || enDev ? undefined : tip}
      onClick={disabled ? undefined : onClick}
    >
      <Icon aria-hidden size={18} strokeWidth={1.75} />
      {!collapsed && <span className="nav-entry-label">{label}</span>}
      {!collapsed && mention && <BetaBadge />}
    </button>
  )
}
