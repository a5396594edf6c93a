import { spawn } from "node:child_process"
import { hostname, userInfo } from "node:os"
import type { SystemServices } from "../desktopRuntime.ts"
import { powerShell, type ProgramCall } from "./runProgram.ts"

/** Some systems answer only when the opened application ends: by then a failure would have been told. */
const OPENING_PATIENCE_MS = 3000

export function createSystemServices(platform: NodeJS.Platform): SystemServices {
  return {
    openPath: (path) => open(openingCall(path, platform)),
    async openExternal(address) {
      const failure = await open(openingCall(address, platform))
      if (failure) throw new Error(failure)
    },
    localUser() {
      try {
        return { username: userInfo().username, hostname: hostname() }
      } catch {
        return null
      }
    },
  }
}

export function openingCall(target: string, platform: NodeJS.Platform): ProgramCall {
  if (platform === "win32")
    return powerShell("Start-Process -FilePath $env:ORVEL_TARGET", { ORVEL_TARGET: target })
  return { program: platform === "darwin" ? "open" : "xdg-open", arguments: [target] }
}

/** The opened application is on its own: it neither ends with us nor writes to us. */
function open(call: ProgramCall): Promise<string> {
  return new Promise((resolve) => {
    const child = spawn(call.program, call.arguments, {
      detached: true,
      stdio: "ignore",
      windowsHide: true,
      env: { ...process.env, ...call.texts },
    })
    child.unref()
    child.on("error", () => resolve("Le système ne sait pas ouvrir de document."))
    child.on("exit", (exitCode) =>
      resolve(exitCode === 0 ? "" : "Aucune application de ce poste n’a pu l’ouvrir."),
    )
    setTimeout(() => resolve(""), OPENING_PATIENCE_MS).unref()
  })
}
