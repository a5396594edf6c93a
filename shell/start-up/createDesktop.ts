/*
 * Builds the parts of the desktop process and wires them into one object, leaving it to the caller
 * to start them. The cloud settings are read and the run secrets drawn once, then shared between
 * the backend's environment, the project folders and the mail bridges. What is known only later,
 * such as the backend's port, the main window or the bridges, is handed over as a function that
 * looks it up when called.
 */
import { dirname, join } from "node:path"
import { pathToFileURL } from "node:url"
import type { MailBridges } from "#mail-bridges/index.ts"
import type { DesktopRuntime } from "#runtime/desktopRuntime.ts"
import { identityKeys, readCloudConfig } from "#shell/backend/cloudConfig.ts"
import { findHelperPrograms, resolveOfficecli } from "#shell/backend/helperPrograms.ts"
import { createJournal } from "#shell/backend/journal.ts"
import { createLauncher, type Launcher, type LauncherSurroundings } from "#shell/backend/launcher.ts"
import { readAnthropicKey } from "#shell/backend/modelKey.ts"
import { drawRunSecrets } from "#shell/backend/runSecrets.ts"
import { serverEnv } from "#shell/backend/serverEnv.ts"
import { registerChannels } from "../bridge/registerChannels.ts"
import { brancher } from "../crash-recorder/crashObservers.ts"
import { startMailBridges } from "../mail/startMailBridges.ts"
import { createProjectFolders, type ProjectFolders } from "../project-folders/index.ts"
import { createReferenceReader, type ReferenceReader } from "../reference-reader/index.ts"
import { createUpdates, type Updates } from "../updates/index.ts"
import { createAppWindowOpener } from "../windows/appWindow.ts"
import { creerGardeFichiers, type FileGuard } from "../windows/fileGuard.ts"
import { createMainWindow, type MainWindow } from "../windows/mainWindow.ts"

const DEFAULT_PORT = 3100

/** What the desktop process is made of. */
export interface Desktop {
  readonly runtime: DesktopRuntime
  readonly launcher: Launcher
  readonly referenceReader: ReferenceReader
  readonly prepareEnvironment: LauncherSurroundings["prepareEnvironment"]
  readonly fileGuard: FileGuard
  readonly mainWindow: MainWindow
  readonly projectFolders: ProjectFolders
  readonly updates: Updates
  /** None until they have started, and in an installation without mail. */
  mailBridges(): MailBridges | null
  /**
   * Until this has resolved, mailBridges() answers null; if it rejects, the value stays as it was.
   */
  startMailBridges(): Promise<void>
}

/** Puts the parts together and registers every channel: nothing has started yet, and no window exists. */
export function createDesktop(
  runtime: DesktopRuntime,
  host: NodeJS.Process,
  /** The interface's page, when it is not the built one. */
  pageAddress?: string,
): Desktop {
  const { application, protectedStorage, system } = runtime
  const inherited = host.env
  const cloud = readCloudConfig(application)
  const secrets = drawRunSecrets()
  const journal = createJournal(() => application.folder("logs"))
  const referenceReader = createReferenceReader()

  // Works in two steps, because the port isn't known yet: programs and model key are looked up
  // first, then the returned function builds the environment for the port it is given. The
  // reference reader is asked for its variables only in that second step.
  async function prepareEnvironment() {
    const programs = await findHelperPrograms({ application, inherited }, journal)
    const modelKey = readAnthropicKey(inherited, application.folder("userData"), protectedStorage)
    return (port: number) =>
      serverEnv({
        inherited,
        application,
        port,
        secrets,
        cloud,
        programs,
        modelKey,
        referenceEnv: referenceReader.referenceEnv(),
      })
  }

  // An absent or empty ORVEL_BRISAL_PORT gives 3100, while "4200" gives 4200.
  const launcher = createLauncher({
    application,
    journal,
    preferredPort: Number.parseInt(inherited.ORVEL_BRISAL_PORT || String(DEFAULT_PORT), 10),
    referenceReader,
    prepareEnvironment,
  })
  // Read anew at each call, with the default standing in as long as the launcher holds no port.
  const backendPort = () => launcher.BACKEND_PORT || DEFAULT_PORT
  brancher({ app: application, processus: host, dossier: () => application.folder("userData") })

  const updates = createUpdates(runtime)
  const projectFolders = createProjectFolders({
    runtime,
    // `mainWindow` is declared further down: this function may be stored now, but calling it
    // before that line has run would throw.
    mainWindow: () => mainWindow.current(),
    backendAddress: () => `http://127.0.0.1:${backendPort()}`,
    shellSecret: secrets.secretDuShell,
    resolveOfficecli: () => resolveOfficecli({ application, inherited }),
  })

  // The interface lies beside the resources: /x/build/resources leads to
  // /x/build/interface/index.html.
  const interfacePage = join(dirname(application.folder("resources")), "interface", "index.html")
  // The root is the folder of the built page, even when `pageAddress` names another one.
  const fileGuard = creerGardeFichiers({ racine: dirname(interfacePage) })
  const openAppWindow = createAppWindowOpener({
    runtime,
    pageAddress: pageAddress ?? pathToFileURL(interfacePage).href,
    backendPort,
    previews: projectFolders,
  })
  const mainWindow = createMainWindow(openAppWindow)

  // Changed only by startMailBridges below; the rest reads it through the function, and so sees
  // the bridges as soon as they are there.
  let bridges: MailBridges | null = null
  const mailBridges = () => bridges

  /** Loaded late: they need the keychain, and a workstation without a gateway has no use for them. */
  async function loadMailBridges(): Promise<MailBridges> {
    // The environment goes before the cloud settings, and an empty variable counts as absent.
    const gateway = inherited.ORVEL_BACKEND_URL || cloud.gatewayOrigin
    if (!gateway) throw new Error("aucune passerelle n’est configurée")
    // The import at the top is of a type alone and loads nothing at run time. A static import of
    // createMailBridges would load the module along with this one.
    const { createMailBridges } = await import("#mail-bridges/index.ts")
    return createMailBridges({
      userDataFolder: application.folder("userData"),
      protectedStorage,
      openExternal: system.openExternal,
      identityEnvironment: () => identityKeys(inherited, cloud),
      hosts: { gateway },
    })
  }

  // Comes after the window parts, which it hands over as values; the bridges are still null here,
  // so they go as a function.
  registerChannels({ runtime, updates, projectFolders, fileGuard, mainWindow, openAppWindow, mailBridges })

  return {
    runtime,
    launcher,
    referenceReader,
    prepareEnvironment,
    fileGuard,
    mainWindow,
    projectFolders,
    updates,
    mailBridges,
    async startMailBridges() {
      // Assigned once the start has resolved, so nobody is handed bridges that are still starting.
      bridges = await startMailBridges(loadMailBridges, secrets.secretDuPontMail)
    },
  }
}
