/*
 * Renders the head of the sider: the logo, the name, the theme button and, while the sider is open
 * on a small screen, a button that collapses it.
 */
import { X } from "lucide-react"
import { BrandLogo } from "./BrandLogo.tsx"
import { useLayout } from "./LayoutContext.ts"
import { ThemeToggle } from "./ThemeToggle.tsx"
import { useDevToolsClicks } from "./useDevToolsClicks.ts"

export function SiderHeader() {
  // The `!` presumes a LayoutContext provider above: without one, useLayout answers null and this
  // line throws.
  const { isMobile, siderCollapsed, setSiderCollapsed } = useLayout()!
  const devTools = useDevToolsClicks()
  return (
    <header className="sider-header">
      <span className="sider-logo" {...devTools}>
        <BrandLogo />
      </span>
      {!siderCollapsed && <strong>Orvel</strong>}
      <ThemeToggle collapsed={siderCollapsed} />
      {isMobile && !siderCollapsed && (
        <button
          type="button"
          className="frame-icon-button"
          aria-label="Collapse sidebar"
          onClick={() => setSiderCollapsed(true)}
        >
          <X aria-hidden size={18} strokeWidth={1.75} />
        </button>
      )}
    </header>
  )
}
