/*
 * Shares the sider's state and the kind of screen with the components beneath the layout, through
 * a React context.
 */
import { createContext, use } from "react"

export interface LayoutContextValue {
  isMobile: boolean
  siderCollapsed: boolean
  setSiderCollapsed(collapsed: boolean): void
}

export const LayoutContext = createContext<LayoutContextValue | null>(null)

/** Null outside the main layout. */
export function useLayout(): LayoutContextValue | null {
  return use(LayoutContext)
}
