/*
 * Lays out the frame and adapts the sider to the window. The sider's state is read once here and
 * shared through the layout context, so the title bar, the sider and the page agree on it. On a
 * narrow window the open sider lies over the page behind a veil; otherwise it stands beside the
 * page and can be dragged.
 */
import clsx from "clsx"
import { useState, type CSSProperties, type ReactNode } from "react"
import { useLocation } from "react-router"
import { EmailVerificationBanner } from "../banners/EmailVerificationBanner.tsx"
import { PendingUploadsBanner } from "../banners/PendingUploadsBanner.tsx"
import { ProjectNavigationBar } from "../projectBar/ProjectNavigationBar.tsx"
import { LayoutContext } from "./LayoutContext.ts"
import { SiderHeader } from "./SiderHeader.tsx"
import { SIDER_COLLAPSED_WIDTH, siderWidth } from "./siderWidth.ts"
import { TitleBar } from "./TitleBar.tsx"
import { useSiderDrag } from "./useSiderDrag.ts"
import { useSiderState } from "./useSiderState.ts"
import { useWindowWidth } from "./useViewport.ts"

/** The title bar, the sider and the page between them. */
export function FrameWindow({ sider }: { sider: ReactNode }) {
  const { pathname } = useLocation()
  const layout = useSiderState()
  const { isMobile, siderCollapsed, setSiderCollapsed } = layout
  // State rather than a ref object: the title bar supplies the element after the first render, and
  // setting it renders again so that the project bar receives its target.
  const [projectMenu, setProjectMenu] = useState<Element | null>(null)
  const drag = useSiderDrag(siderCollapsed, setSiderCollapsed)
  // On mobile the full width holds even when collapsed; the narrow width is for the desktop.
  const fullWidth = siderWidth(isMobile, useWindowWidth())
  const isOverPage = isMobile && !siderCollapsed
  // Undefined unless the sider covers the page, so ordinary clicks in the page leave it alone.
  const closeOverPage = isOverPage ? () => setSiderCollapsed(true) : undefined

  // A collapsed mobile sider stays mounted but inert, which keeps focus and clicks out of it.
  return (
    <LayoutContext value={layout}>
      <div className={clsx("app-shell", isMobile && "app-shell-mobile")}>
        <TitleBar
          workspaceAvailable={pathname.startsWith("/conversation/")}
          projectMenuRef={setProjectMenu}
        />
        <PendingUploadsBanner />
        <EmailVerificationBanner />
        <div className="app-row">
          {isOverPage && <div className="app-veil" onClick={closeOverPage} />}
          <aside
            className={clsx("layout-sider", siderCollapsed && "layout-sider-collapsed")}
            style={
              {
                "--sider-width": `${siderCollapsed && !isMobile ? SIDER_COLLAPSED_WIDTH : fullWidth}px`,
              } as CSSProperties
            }
            inert={isMobile && siderCollapsed}
          >
            <SiderHeader />
            {sider}
            {!isMobile && (
              <div
                className={clsx("sider-handle", drag.isDragging && "sider-handle-held")}
                onMouseDown={drag.onMouseDown}
              />
            )}
          </aside>
          <main className="layout-content" onClick={closeOverPage}>
            <ProjectNavigationBar menuTarget={projectMenu} />
          </main>
        </div>
      </div>
    </LayoutContext>
  )
}
