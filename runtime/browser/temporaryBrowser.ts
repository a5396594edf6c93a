import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { findBrowser } from "./findBrowser.ts"
import { isProcessAlive } from "./isProcessAlive.ts"
import { launchBrowser, type RunningBrowser } from "./launchBrowser.ts"

interface TemporaryBrowserOptions {
  /** Names its folder. */
  purpose: string
  preferences?: object
  switches?: string[]
}

/** Starts a browser that nobody sees and that keeps nothing: its folder goes with it. */
export function launchTemporaryBrowser(options: TemporaryBrowserOptions): RunningBrowser {
  const { purpose, preferences = {}, switches } = options
  const executable = findBrowser()
  const profile = createProfile(purpose)
  mkdirSync(join(profile, "Default"))
  writeFileSync(join(profile, "Default", "Preferences"), JSON.stringify(preferences))
  const browser = launchBrowser({ executable, profile, headless: true, switches })
  void browser.ended.then(() => removeProfile(profile))
  return browser
}

/** The folders of processes that ended before they could remove them are removed here. */
function createProfile(purpose: string): string {
  const prefix = `orvel-${purpose}-`
  for (const name of readdirSync(tmpdir())) {
    const owner = name.startsWith(prefix) && Number.parseInt(name.slice(prefix.length), 10)
    if (owner && !isProcessAlive(owner)) removeProfile(join(tmpdir(), name))
  }
  return mkdtempSync(join(tmpdir(), `${prefix}${process.pid}-`))
}

function removeProfile(folder: string): void {
  try {
    rmSync(folder, { recursive: true, force: true, maxRetries: 5, retryDelay: 100 })
  } catch {
    // Another one is at it, or the system still holds a file: the next browser tries again.
  }
}
