/*
 * Gathers the entries at the bottom of the sider: settings, update, contact, appointment and
 * sign-out. The `collapsed` flag is handed down to the entries, and for the appointment it selects
 * the placement instead. On the settings page the first entry turns into a way back and the
 * appointment disappears.
 */
import { ArrowLeft, LogOut, Settings } from "lucide-react"
import { useTranslation } from "react-i18next"
import { ContactLink } from "#interface/foundation/links/ContactLink.tsx"
import { UpdateEntry } from "../update/UpdateEntry.tsx"
import { AppointmentLink } from "./AppointmentLink.tsx"
import { NavEntry } from "./NavEntry.tsx"

interface SiderFooterProps {
  collapsed: boolean
  isSettings: boolean
  /**
   * Called for both faces of the first entry, « Réglages » and « Retour », so the parent must tell
   * from its own state which way to go.
   */
  onSettingsClick(): void
  /** Absent where the user does not sign out. */
  onLogoutClick?: () => void
}

export function SiderFooter({ collapsed, isSettings, onSettingsClick, onLogoutClick }: SiderFooterProps) {
  const { t } = useTranslation()
  return (
    <footer className="sider-footer">
      <NavEntry
        Icon={isSettings ? ArrowLeft : Settings}
        label={isSettings ? "Retour" : "Réglages"}
        collapsed={collapsed}
        isActive={isSettings}
        onClick={onSettingsClick}
      />
      <UpdateEntry collapsed={collapsed} />
      <ContactLink collapsed={collapsed} className="nav-entry" />
      {!isSettings && <AppointmentLink emplacement={collapsed ? "tovan-barre-repliee" : "tovan-barre"} />}
      {onLogoutClick && (
        <NavEntry
          Icon={LogOut}
          label={t("settings.googleLogout", "Se déconnecter")}
          collapsed={collapsed}
          onClick={onLogoutClick}
        />
      )}
    </footer>
  )
}
