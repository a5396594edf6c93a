import { homedir, tmpdir } from "node:os"
import { posix, win32 } from "node:path"
import type { FolderName } from "../desktopRuntime.ts"

/** The name of the data folder outlives the product's: documents and settings already lie under it. */
const DATA_FOLDER = "Orvel Brisal"

interface Machine {
  platform: NodeJS.Platform
  environment: NodeJS.ProcessEnv
  home: string
  temporary: string
}

export function thisMachine(environment = process.env): Machine {
  return { platform: process.platform, environment, home: homedir(), temporary: tmpdir() }
}

/** Where the system wants an application's things, `resources` apart: it lies with the application itself. */
export function applicationFolders(machine: Machine): Record<Exclude<FolderName, "resources">, string> {
  const { platform, environment, home, temporary } = machine
  const { join } = platform === "win32" ? win32 : posix
  const chosen = environment.ORVEL_USER_DATA
  // A folder chosen by hand holds everything: nothing is looked for in the user's own.
  if (chosen)
    return { userData: chosen, applicationData: chosen, temporary, logs: join(chosen, "logs"), home }

  const applicationData = {
    win32: environment.APPDATA || join(home, "AppData", "Roaming"),
    darwin: join(home, "Library", "Application Support"),
    linux: environment.XDG_CONFIG_HOME || join(home, ".config"),
  }[platform === "win32" || platform === "darwin" ? platform : "linux"]
  const userData = join(applicationData, DATA_FOLDER)
  const logs = platform === "darwin" ? join(home, "Library", "Logs", DATA_FOLDER) : join(userData, "logs")
  return { userData, applicationData, temporary, logs, home }
}

/**
 * Installed, the desktop process is `shell/main.js` beside `resources`; from the sources it is `shell/main.ts` and
 * uses what the last build laid out.
 */
export function applicationLayout(
  entry: string,
  { join, dirname }: Pick<typeof posix, "join" | "dirname">,
): { packaged: boolean; resources: string } {
  const root = dirname(dirname(entry))
  const packaged = !entry.endsWith(".ts")
  return { packaged, resources: packaged ? join(root, "resources") : join(root, "build", "resources") }
}
