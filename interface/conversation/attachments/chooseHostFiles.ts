import i18next from "i18next"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"
import { showError } from "#interface/foundation/links/showError.ts"

/** Asks for files of the computer that serves the pages; answers their paths. */
export async function chooseHostFiles(): Promise<string[]> {
  try {
    return (await ipcBridge.dialog.showOpen.invoke({ properties: ["openFile", "multiSelections"] })) ?? []
  } catch (error) {
    console.error("[useOpenFileSelector] Failed to open file selector:", error)
    void showError(i18next.t("common.fileAttach.failed"))
    return []
  }
}
