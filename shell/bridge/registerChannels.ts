import type { MailBridges } from "#mail-bridges/index.ts"
import type { DesktopRuntime } from "#runtime/desktopRuntime.ts"
import { openFile } from "../documents/openFile.ts"
import { saveFile } from "../documents/saveFile.ts"
import { registerMailChannels } from "../mail/mailChannels.ts"
import { crPrintPdf, imprimerPages } from "../printing/printJobs.ts"
import type { ProjectFolders } from "../project-folders/index.ts"
import type { Updates } from "../updates/index.ts"
import type { AppWindowOpener } from "../windows/appWindow.ts"
import type { FileGuard } from "../windows/fileGuard.ts"
import type { MainWindow } from "../windows/mainWindow.ts"
import { registerPlanningWindows } from "../windows/planningWindows.ts"

interface ChannelServices {
  runtime: DesktopRuntime
  updates: Updates
  projectFolders: ProjectFolders
  fileGuard: FileGuard
  mainWindow: MainWindow
  openAppWindow: AppWindowOpener
  mailBridges: () => MailBridges | null
}

/** Everything that a page can ask of the desktop process. Registered before any window opens. */
export function registerChannels(services: ChannelServices): void {
  const { runtime, updates, projectFolders, mainWindow } = services
  const { channels } = runtime

  updates.enregistrerPontMiseAJour()

  channels.handle("orvel:selectFolder", () => {
    const parent = mainWindow.current()
    return parent && runtime.dialogs.selectFolder({ title: "Sélectionner un dossier de travail", parent })
  })
  projectFolders.enregistrerCanaux()
  projectFolders.brancherIpc()
  channels.handle("orvel:localUser", () => runtime.system.localUser())

  channels.handle("orvel:crPrintPdf", (_window, html) => crPrintPdf(services, html))
  channels.handle("orvel:openFile", (_window, request) => openFile(runtime, request))
  channels.handle("orvel:imprimerPages", (_window, request) => imprimerPages(services, request))
  channels.handle("orvel:saveFile", (_window, request) => saveFile(runtime, mainWindow.current(), request))

  registerPlanningWindows(channels, services.openAppWindow)
  registerMailChannels(channels, mainWindow, services.mailBridges)
}
