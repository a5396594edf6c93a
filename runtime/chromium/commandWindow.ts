import { spawn } from "node:child_process"
import { findBrowser } from "../browser/findBrowser.ts"
import { sandboxSwitches } from "../browser/launchBrowser.ts"

/** Without our extension: a second start of the program on the same folder hands its window to the running browser. */
export function openWindowByCommand(profile: string, address: string): Promise<void> {
  const switches = [`--user-data-dir=${profile}`, ...sandboxSwitches(), `--app=${address}`]
  const child = spawn(findBrowser(), switches, { stdio: "ignore" })
  return new Promise((resolve, reject) => {
    child.on("error", reject)
    child.on("exit", () => resolve())
  })
}
