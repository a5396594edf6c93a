import { spawn } from "node:child_process"
import { once } from "node:events"
import { readFileSync, rmSync, writeFileSync } from "node:fs"
import { join } from "node:path"
import { connect, type Page } from "puppeteer-core"
import { onTestFinished, vi } from "vitest"
import { findBrowser } from "#runtime/browser/findBrowser.ts"
import { freePort } from "#shell/testing/layOutBuild.ts"

export type DesktopApplication = Awaited<ReturnType<typeof startDesktop>>

/** The whole application, without a display, for a user whose files lie in `home`. Its windows take orders from the test. */
export async function startDesktop(
  home: string,
  [program, ...values]: string[],
  environment: NodeJS.ProcessEnv = {},
  userData = join(home, "Orvel Brisal"),
) {
  const browser = join(home, "browser")
  writeFileSync(browser, `#!/bin/sh\nexec "${findBrowser()}" "$@" --remote-debugging-port=0\n`, {
    mode: 0o755,
  })
  const portFile = join(userData, "navigateur/DevToolsActivePort")
  // A browser that was killed with its application leaves its own, and may still answer there.
  rmSync(portFile, { force: true })
  const application = spawn(program!, values, {
    stdio: "ignore",
    detached: true,
    env: {
      ...process.env,
      HOME: home,
      XDG_CONFIG_HOME: home,
      ORVEL_BROWSER: browser,
      ORVEL_HEADLESS: "1",
      ORVEL_BRISAL_PORT: String(await freePort()),
      ...environment,
    },
  })
  const ended = once(application, "exit")
  onTestFinished(async () => {
    killGroup(application.pid!)
    await ended
  })

  async function mainWindow(): Promise<Page> {
    return vi.waitFor(
      async () => {
        const [port] = readFileSync(portFile, "utf8").split("\n")
        const connected = await connect({ browserURL: `http://127.0.0.1:${port}`, defaultViewport: null })
        const page = (await connected.pages()).find((page) => page.url().includes("/interface/index.html"))
        if (!page) await connected.disconnect()
        return page ?? Promise.reject(new Error("no main window yet"))
      },
      { timeout: 60_000, interval: 100 },
    )
  }
  return { process: application, ended, userData, mainWindow }
}

/** The process with everything that it started, and that may have outlived it. */
function killGroup(pid: number): void {
  try {
    process.kill(-pid, "SIGKILL")
  } catch {
    // Nothing is left of it.
  }
}
