/** `./start`: builds what changed, then runs the application as it is installed. */
import { spawn } from "node:child_process"
import { join } from "node:path"
import { findBrowser } from "#runtime/browser/findBrowser.ts"
import { applicationFolders, thisMachine } from "#runtime/chromium/applicationFolders.ts"
import { BUILD, buildChanged } from "./build.ts"
import { installDebianPackages } from "./systemPackages.ts"

const choices = new Set(process.argv.slice(2))
const environment: NodeJS.ProcessEnv = { ...process.env }

function ensureBrowser(): void {
  try {
    findBrowser()
  } catch (error) {
    // The dialogs of the system come with it: a fresh Debian has neither.
    if (!installDebianPackages(["chromium", "chromium-l10n", "zenity"])) {
      console.error((error as Error).message)
      process.exit(1)
    }
  }
}

const hasDisplay =
  process.platform !== "linux" ||
  Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY || process.env.ORVEL_HEADLESS)

if (choices.has("--demo")) {
  // A profile of its own, which the demonstration may fill and the user may delete.
  const { applicationData } = applicationFolders(thisMachine())
  environment.ORVEL_USER_DATA = join(applicationData, "Orvel démonstration")
  environment.ORVEL_DEMO = "1"
}

await buildChanged()
if (choices.has("--web") || !hasDisplay) {
  const { serveWeb } = await import("./web.ts")
  await serveWeb(environment)
} else {
  ensureBrowser()
  const shell = spawn(process.execPath, [join(BUILD, "shell/main.js")], {
    stdio: "inherit",
    env: environment,
  })
  for (const signal of ["SIGINT", "SIGTERM"] as const) process.on(signal, () => shell.kill(signal))
  shell.once("exit", (code) => (process.exitCode = code ?? 1))
}
