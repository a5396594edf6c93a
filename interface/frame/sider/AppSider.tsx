/*
 * Draws the side bar and decides what it holds: the settings menu under /settings when that part
 * exists, otherwise navigation, search and, where the address calls for it, the conversation
 * history. Its children report choices through callbacks, and the moves made here pass through
 * `go`, which navigates and then folds the sider on mobile. The footer switches between the
 * settings and the last address outside them, and offers signing out, which a keyboard shortcut
 * does as well.
 */
import { useEffect, useEffectEvent, useRef, useState } from "react"
import { useLocation, useNavigate } from "react-router"
import { useAuth } from "#interface/foundation/authentication/AuthProvider.tsx"
import { hasDesktopBridge } from "#interface/foundation/bridge/desktopApi.ts"
import { usePreviewContext } from "#interface/foundation/preview/PreviewProvider.tsx"
import { useLayout } from "../layout/LayoutContext.ts"
import { PARTS } from "../parts.ts"
import { LatePart } from "../routes/KitZone.tsx"
import { ConversationHistorySlot, showsConversationHistory } from "./ConversationHistorySlot.tsx"
import { SiderFooter } from "./SiderFooter.tsx"
import { SiderNavigation } from "./SiderNavigation.tsx"
import { SiderTooltips } from "./SiderTooltips.tsx"
import "./sider.css"

export function AppSider() {
  // The `!` makes a layout context above this component a precondition: without one, the
  // destructuring throws.
  const { isMobile, siderCollapsed: collapsed, setSiderCollapsed } = useLayout()!
  const { pathname, search, hash } = useLocation()
  const navigate = useNavigate()
  const { closePreview } = usePreviewContext()
  const { status, logout } = useAuth()
  // Over the page, the sider gives way once the user has chosen a place.
  const onSessionClick = () => {
    if (isMobile) setSiderCollapsed(true)
  }
  const { SettingsSider, ConversationSearchButton } = PARTS
  const isSettings = pathname.startsWith("/settings")
  const tooltipEnabled = collapsed && !isMobile
  const [batchMode, setBatchMode] = useState(false)

  // A ref, since a new value need not redraw anything. "/guid" is where the settings button leads
  // back to when the window was opened on a settings page.
  const outsideSettings = useRef("/guid")
  useEffect(() => {
    // Skipped within the settings, so moving between their pages keeps the way out: from
    // /projet/7?x=1 through two settings pages, the button still leads to /projet/7?x=1. The query
    // and hash are kept with the path.
    if (!isSettings) outsideSettings.current = pathname + search + hash
  }, [isSettings, pathname, search, hash])

  const go = (path: string) => {
    void navigate(path)
    onSessionClick()
  }
  const signOut = async () => {
    // Closed before the call, so the preview is gone even if signing out fails.
    closePreview()
    try {
      await logout()
      // Reached only when logout succeeded; after a failure the sider stays as it was.
      onSessionClick()
    } catch (error) {
      console.error("Logout failed:", error)
    }
  }
  // Governs both the shortcut and the footer's button, so that neither is offered with the desktop
  // bridge or without a signed-in user.
  const maySignOut = !hasDesktopBridge() && status === "authenticated"
  useShortcutL(maySignOut, signOut)

  return (
    <SiderTooltips className="sider-body">
      {isSettings && SettingsSider ? (
        <LatePart>
          <SettingsSider collapsed={collapsed} tooltipEnabled={tooltipEnabled} />
        </LatePart>
      ) : (
        <>
          <div className="sider-scroll">
            <SiderNavigation
              collapsed={collapsed}
              pathname={pathname}
              onNavigate={(path) => {
                closePreview()
                go(path)
              }}
              recherche={
                <LatePart>
                  <ConversationSearchButton
                    collapsed={collapsed}
                    onConversationSelect={() => {
                      closePreview()
                      // Selection in batches ends here, since the user has now opened a single
                      // conversation.
                      setBatchMode(false)
                      onSessionClick()
                    }}
                  />
                </LatePart>
              }
            />
          </div>
          {showsConversationHistory(pathname) && (
            <ConversationHistorySlot
              collapsed={collapsed}
              tooltipEnabled={tooltipEnabled}
              onSessionClick={onSessionClick}
              batchMode={batchMode}
              onBatchModeChange={setBatchMode}
            />
          )}
        </>
      )}
      <SiderFooter
        collapsed={collapsed}
        isSettings={isSettings}
        onSettingsClick={() => go(isSettings ? outsideSettings.current : "/settings/profil")}
        onLogoutClick={maySignOut ? () => void signOut() : undefined}
      />
    </SiderTooltips>
  )
}

/** Ctrl+Shift+L, or Cmd+Shift+L. */
function useShortcutL(isOffered: boolean, run: () => unknown): void {
  // An effect event sees the `run` of the latest render, so the listener need not be replaced each
  // time signOut is created anew.
  const press = useEffectEvent((event: KeyboardEvent) => {
    // With Shift held the key usually arrives as "L", hence the lower case.
    if (!(event.ctrlKey || event.metaKey) || !event.shiftKey || event.key.toLowerCase() !== "l") return
    event.preventDefault()
    void run()
  })
  useEffect(() => {
    // The listener exists only while signing out is offered; the cleanup removes it when that ends
    // or the sider is unmounted.
    if (!isOffered) return
    window.addEventListener("keydown", press)
    return () => window.removeEventListener("keydown", press)
  }, [isOffered])
}
