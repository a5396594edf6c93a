/*
 * Keeps four yes-or-no settings in the local store and offers each through a get and a set
 * channel. `systemSettingFlag` ties a name and a default to the two functions that the channels
 * receive.
 */
import { localStore } from "../../storage/safeStorage.ts"
import { ipcBridge } from "../ipcBridge.ts"

/** A yes or no of the user, kept by this page. */
function systemSettingFlag(name: string, byDefault: boolean) {
  const key = `__orvel_ss_${name}`
  // Both functions use the enclosing `key` and no `this`, so they can be handed over detached.
  return {
    read() {
      // Only `1` and `0` count as stored choices. With a default of true, a missing value gives
      // true and `0` gives false.
      const stored = localStore.get(key)
      return stored === "1" || (stored !== "0" && byDefault)
    },
    write({ enabled }: { enabled: unknown }) {
      localStore.set(key, enabled ? "1" : "0")
    },
  }
}

export function installSystemSettingsProviders(): void {
  const { systemSettings } = ipcBridge
  const closeToTray = systemSettingFlag("closeToTray", false)
  // The short name is part of the storage key; changing it would lose the choice already saved.
  const notifications = systemSettingFlag("notif", true)
  const saveUploads = systemSettingFlag("saveUpload", true)
  const autoPreview = systemSettingFlag("autoPreview", true)

  systemSettings.getCloseToTray.provider(closeToTray.read)
  systemSettings.setCloseToTray.provider(closeToTray.write)
  systemSettings.getNotificationEnabled.provider(notifications.read)
  systemSettings.setNotificationEnabled.provider(notifications.write)
  systemSettings.getSaveUploadToWorkspace.provider(saveUploads.read)
  systemSettings.setSaveUploadToWorkspace.provider(saveUploads.write)
  systemSettings.getAutoPreviewOfficeFiles.provider(autoPreview.read)
  systemSettings.setAutoPreviewOfficeFiles.provider(autoPreview.write)
  // The page changes its language itself.
  systemSettings.changeLanguage.provider(() => {})
}
