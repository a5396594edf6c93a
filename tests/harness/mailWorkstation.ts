import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs"
import { tmpdir } from "node:os"
import { delimiter, join } from "node:path"
import type { Page } from "puppeteer-core"
import { onTestFinished, vi } from "vitest"
import type { MailProvider } from "#common/desktop/orvelDesktop.ts"
import { mailOwnerKey } from "#mail-bridges/caller/mailCaller.ts"
import { mailHosts } from "#mail-bridges/environment.ts"
import { askBridge } from "#mail-bridges/testing/localBackend.ts"
import { takeMailPorts } from "#mail-bridges/testing/takeMailPorts.ts"
import { findBrowser } from "#runtime/browser/findBrowser.ts"
import { lirePid } from "#shell/backend/pidTrace.ts"
import { BUILD, ROOT } from "#tools/build.ts"
import { openHostedPage } from "../stand-ins/identity/hostedPage.ts"
import { type IdentityService, startIdentityService } from "../stand-ins/identity/identityService.ts"
import { startMailProviders } from "../stand-ins/mail/mailProviders.ts"
import { startDesktop } from "./desktopApplication.ts"

export type RunningApplication = Awaited<ReturnType<Awaited<ReturnType<typeof mailWorkstation>>["start"]>>

/** A session to start the application in: a command that runs the one after it, and environment variables. */
export interface Surroundings {
  /**
   * Placed before the application's own command line, so its last word must be ready to run what
   * follows.
   */
  readonly command?: readonly string[]
  /**
   * Spread last over the variables that `start` sets, so an entry here wins over one of the same
   * name.
   */
  readonly environment: NodeJS.ProcessEnv
}

const IDENTITY = "https://identite.orvel.test"
const USER = { email: "anne.martin@moe.test", password: "Chantier-2026", tenantId: "moe-martin" }

/** A workstation whose user has an account and a mailbox at each provider; these stand-ins outlive the application. */
export async function mailWorkstation() {
  await takeMailPorts()
  const home = mkdtempSync(join(tmpdir(), "orvel-mail-"))
  onTestFinished(() => rmSync(home, { recursive: true, force: true, maxRetries: 5 }))
  const real = mailHosts({ gateway: "https://passerelle.orvel.test" })
  const providers = await startMailProviders({ graphAddress: real.graph })
  onTestFinished(providers.stop)
  const identity = await startIdentityService()
  onTestFinished(identity.stop)
  identity.accounts.create(USER)

  const names = Object.keys(real) as (keyof typeof real)[]
  const addresses = {
    ...Object.fromEntries(names.map((name) => [real[name], providers.hosts[name]])),
    [IDENTITY]: identity.url,
  }
  // Done once per workstation, not per start: `mkdirSync` would throw on an existing `bin`, and
  // the list of opened addresses spans all the starts.
  const opened = installBrowser(join(home, "bin"), addresses)
  // Used when `start` gets no argument. An argument replaces it whole, so a caller with an
  // environment of its own no longer sets `ORVEL_TEST_KEYCHAIN`.
  const ownKeychain: Surroundings = { environment: { ORVEL_TEST_KEYCHAIN: join(home, "keychain") } }

  /** Starts the application and signs the user in. */
  async function start({ command = [], environment } = ownKeychain) {
    const outside = join(ROOT, "tests/stand-ins/outsideDesktop.ts")
    const application = [process.execPath, "--import", outside, join(BUILD, "shell/main.js")]
    // The home's `bin` leads the `PATH`, so that `xdg-open` means the script and not the system's
    // program.
    const desktop = await startDesktop(home, [...command, ...application], {
      PATH: [join(home, "bin"), process.env.PATH].join(delimiter),
      XDG_DATA_HOME: home,
      XDG_RUNTIME_DIR: home,
      NEXT_PUBLIC_SUPABASE_URL: IDENTITY,
      NEXT_PUBLIC_SUPABASE_ANON_KEY: identity.anonymousToken,
      ORVEL_BACKEND_URL: real.gateway,
      ORVEL_TEST_ADDRESSES: JSON.stringify(addresses),
      ...environment,
    })
    const page = await desktop.mainWindow()
    const { userId, signOut } = await signIn(page, identity)
    const rights = {
      "x-orvel-mail-capability": backendVariable(desktop.userData, "ORVEL_MAIL_BRIDGE_CAPABILITY"),
      "x-orvel-mail-owner": ownerHeader(userId),
    }
    // `ask` picks the bridge by the path: `gmail/agent/status` goes to port 4848, `outlook/status`
    // to 4849. A body makes it a POST. `changed` is spread after `rights`, so it can replace a
    // right, even with `undefined`.
    return {
      page,
      signOut,
      /** A request of the local backend to one of the bridges, unless its headers are changed. */
      ask: (path: string, body?: object, changed: Record<string, string | undefined> = {}) =>
        askBridge(path.startsWith("gmail/") ? 4848 : 4849, body ? "POST" : "GET", `/${path}`, body, {
          ...rights,
          ...changed,
        }),
      kill: () => desktop.process.kill("SIGKILL"),
      async quit(): Promise<void> {
        await page.evaluate(() => window.close())
        await desktop.ended
      },
    }
  }

  return { providers, start, opened }
}

/**
 * The provider is passed as an argument because the function runs in the page, where variables of
 * the test don't exist.
 */
export function connect(page: Page, provider: MailProvider) {
  return page.evaluate((provider) => window.orvelDesktop!.mailConnect(provider), provider)
}

export function ownerHeader(userId: string): string {
  return Buffer.from(mailOwnerKey({ userId, tenantId: USER.tenantId })).toString("base64url")
}

/** The system's browser, without a display: it goes where a page leads it, then ends. Answers what lists its addresses. */
function installBrowser(folder: string, addresses: Record<string, string>): () => string[] {
  const standIns = Object.entries(addresses).map(([address, standIn]) => `-e 's|^${address}|${standIn}|'`)
  // `opened` gets its line before the browser runs and `closed` after it ends, so equal counts
  // mean that no browser is at work. Each run has a new profile folder.
  const script = `#!/bin/sh
cd "${folder}"
echo "$1" >> opened
address=$(echo "$1" | sed ${standIns.join(" ")})
"${findBrowser()}" --headless --no-sandbox --user-data-dir="$(mktemp -d -p .)" --dump-dom "$address"
echo "$1" >> closed
`
  mkdirSync(folder)
  writeFileSync(join(folder, "xdg-open"), script, { mode: 0o755 })
  for (const name of ["opened", "closed"]) writeFileSync(join(folder, name), "")
  // Each entry ends with a line break, so the last piece of the split is empty and is dropped; an
  // empty file gives an empty list.
  const addressesIn = (name: string) => readFileSync(join(folder, name), "utf8").split("\n").slice(0, -1)
  // It would go on writing into a folder that is no more.
  onTestFinished(async () => {
    await vi.waitUntil(() => addressesIn("closed").length === addressesIn("opened").length)
  })
  return () => addressesIn("opened")
}

/** As the interface does. */
async function signIn(page: Page, identity: IdentityService) {
  const { signInPassword, accessToken, signOut } = openHostedPage(identity, {
    mailSession: (token) => page.evaluate((token) => window.orvelDesktop!.mailSession(token), token),
  })
  const { user } = await signInPassword(USER.email, USER.password)
  await accessToken()
  return { userId: user!.id, signOut }
}

/** What the desktop process gave to the backend that it started. */
function backendVariable(userData: string, name: string): string {
  // Needs Linux: this file holds the environment a process was started with, its entries separated
  // by NUL characters.
  const environment = readFileSync(`/proc/${lirePid(join(userData, "backend.pid"))}/environ`, "utf8")
  const variable = environment.split("\0").find((text) => text.startsWith(`${name}=`))
  return variable!.slice(name.length + 1)
}
