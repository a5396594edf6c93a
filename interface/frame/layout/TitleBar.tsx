/*
 * Renders the bar at the top of the window: the sider's toggle, the ways back and forward, the
 * title and the workspace tools. The sider's state and the history come from two contexts that
 * must both be provided above. The bar also records the last address outside the settings in the
 * session store, which the back button of a small screen reads to leave them. The workspace toggle
 * talks to its panel through window events alone, so the bar holds no reference to it.
 */
import { ArrowLeft, ArrowRight, PanelLeft, PanelRight, Plus } from "lucide-react"
import { useEffect, useState, type Ref } from "react"
import { useTranslation } from "react-i18next"
import { useLocation, useNavigate } from "react-router"
import { LAST_NON_SETTINGS_PATH_KEY } from "#interface/foundation/state/storageKeys.ts"
import { onWindowEvent } from "#interface/foundation/state/windowEvents.ts"
import { sessionStore } from "#interface/foundation/storage/safeStorage.ts"
import { BarButton } from "./BarButton.tsx"
import { BrandLogo } from "./BrandLogo.tsx"
import { useLayout } from "./LayoutContext.ts"
import { useNavigationHistory } from "./NavigationHistoryProvider.tsx"
import { useConversationName } from "./useConversationName.ts"
import { toggleWorkspacePanel } from "./workspacePanel.ts"

interface TitleBarProps {
  /** Whether the page has files to show beside it. */
  workspaceAvailable: boolean
  /** Receives the place where the project bar puts its selector. */
  projectMenuRef: Ref<HTMLDivElement>
}

export function TitleBar({ workspaceAvailable, projectMenuRef }: TitleBarProps) {
  const { t } = useTranslation()
  const { isMobile, siderCollapsed, setSiderCollapsed } = useLayout()!
  const { canBack, canForward, back, forward } = useNavigationHistory()!
  const { pathname, search, hash } = useLocation()
  const navigate = useNavigate()
  const isSettings = pathname.startsWith("/settings")
  // Null makes the hook skip the bridge call and answer the product's name, so a wide screen shows
  // that name whatever the page.
  const title = useConversationName(isMobile && workspaceAvailable ? pathname : null)

  // Within the settings nothing is written, so going from one settings page to another leaves the
  // way out intact. Query and hash are kept, to come back to the same view.
  useEffect(() => {
    if (!isSettings) sessionStore.set(LAST_NON_SETTINGS_PATH_KEY, pathname + search + hash)
  }, [isSettings, pathname, search, hash])

  const leaveSettings = () => {
    // The store may hold nothing, as when the session began in the settings; one step back in the
    // router's history then serves instead. The prefix test keeps a stored settings address from
    // leading back into them.
    const before = sessionStore.get(LAST_NON_SETTINGS_PATH_KEY)
    if (before && !before.startsWith("/settings")) void navigate(before)
    else void navigate(-1)
  }

  return (
    <header className="app-titlebar">
      <div className="app-titlebar-menu">
        {isMobile && isSettings ? (
          <BarButton
            label={t("common.back", "Retour à la discussion")}
            Icon={ArrowLeft}
            onClick={leaveSettings}
          />
        ) : (
          <BarButton
            label={siderCollapsed ? t("common.expandMore", "Afficher plus") : t("common.collapse", "Réduire")}
            Icon={PanelLeft}
            expanded={!siderCollapsed}
            onClick={() => setSiderCollapsed(!siderCollapsed)}
          />
        )}
        {!isMobile && (
          <>
            <BarButton
              label={t("common.historyBack", "Retour")}
              Icon={ArrowLeft}
              disabled={!canBack}
              onClick={back}
            />
            <BarButton
              label={t("common.forward", "Suivant")}
              Icon={ArrowRight}
              disabled={!canForward}
              onClick={forward}
            />
          </>
        )}
      </div>
      <div className="app-titlebar-title">
        {isMobile && <BrandLogo className="app-titlebar__brand-logo" />}
        <span>{title}</span>
      </div>
      <div className="app-titlebar-tools">
        <div ref={projectMenuRef} className="app-titlebar-project" />
        {isMobile && workspaceAvailable && (
          <BarButton
            label={t(
              "conversation.workspace.createNewConversation",
              "Créer une nouvelle discussion dans l'espace de travail actuel",
            )}
            Icon={Plus}
            onClick={() => void navigate("/guid")}
          />
        )}
        {workspaceAvailable && <WorkspaceToggle />}
      </div>
    </header>
  )
}

/**
 * Mirrors the panel's state and does not own it: a click only sends the toggle event, and the
 * label changes once `orvel-workspace-state` reports the new state. Until a first report, the
 * panel is taken as collapsed.
 */
function WorkspaceToggle() {
  const { t } = useTranslation()
  const [collapsed, setCollapsed] = useState(true)
  useEffect(
    () =>
      onWindowEvent("orvel-workspace-state", (detail) => {
        // An event without a boolean `collapsed` is ignored, and the last known state stands.
        if (typeof detail?.collapsed === "boolean") setCollapsed(detail.collapsed)
      }),
    [],
  )
  return (
    <BarButton
      label={collapsed ? t("common.expandMore", "Afficher plus") : t("common.collapse", "Réduire")}
      Icon={PanelRight}
      expanded={!collapsed}
      onClick={toggleWorkspacePanel}
    />
  )
}
