/*
 * Runs the built application from end to end: as a desktop window, as pages in an ordinary
 * browser, and signed in to an identity service. Each test gives the program a temporary folder as
 * its home, and `processesOf` later looks for that folder in `/proc` to find processes that are
 * still alive, so the tests need a Linux-like system. Clean-up is registered with
 * `onTestFinished`, which runs the latest hook first: the folder, asked for at the start of a
 * test, goes after the programs that use it have been stopped.
 */
import { spawn } from "node:child_process"
import { once } from "node:events"
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { launch, type Page } from "puppeteer-core"
import { beforeAll, expect, onTestFinished, test, vi } from "vitest"
import { findBrowser } from "#runtime/browser/findBrowser.ts"
import { sandboxSwitches } from "#runtime/browser/launchBrowser.ts"
import { lirePid } from "#shell/backend/pidTrace.ts"
import { portOccupe } from "#shell/backend/ports.ts"
import { BUILD, buildChanged, buildPages, ROOT } from "#tools/build.ts"
import { type DesktopApplication, startDesktop } from "./harness/desktopApplication.ts"
import { startIdentityService } from "./stand-ins/identity/identityService.ts"

beforeAll(buildChanged)

function temporaryFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "orvel-application-"))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }))
  return folder
}

/** Leaves the first start behind. */
async function skipSetup(page: Page, userId = "local-owner"): Promise<void> {
  // The welcome text proves that the page has loaded, so that the storage written next belongs to
  // the application's own pages.
  await shows(page, "Bienvenue dans")
  await page.evaluate((user) => {
    // Both keys end with the user's id. An account therefore needs its own `userId` here; the
    // default would leave it in the setup.
    localStorage.setItem(`orvel_setup_completed:${user}`, "1")
    localStorage.setItem(`orvel_cgu_accepted_version:${user}`, "1.0")
  }, userId)
  // Changing only the part after `#` doesn't load the document again, so the reload that follows
  // is what makes the pages start afresh with the new storage.
  await page.goto(page.url().replace(/#.*/, "#/projets"))
  await page.reload()
}

/**
 * `waitForSelector` rejects when its time is up, so awaiting this is already an assertion.
 */
const shows = (page: Page, text: string) => page.waitForSelector(`::-p-text(${text})`)
const activeProject = async (page: Page) =>
  (await page.waitForSelector("[data-testid=projet-global]"))!.evaluate((selector) => selector.textContent)

/** Closes the last window as the user does. The application ends with it, and with all that it started. */
async function close(page: Page, { ended }: DesktopApplication, home: string): Promise<void> {
  // With `runBeforeUnload` the page may still object, and the call doesn't wait for the closing.
  // The end of the application is awaited on the next line instead.
  await page.close({ runBeforeUnload: true })
  // The exit code and the signal: `[0, null]` is an ordinary end, while a killed process would
  // give `[null, "SIGKILL"]`.
  expect(await ended).toEqual([0, null])
  await vi.waitFor(() => expect(processesOf(home)).toEqual([]))
}

/** Every process that was given this folder, as an argument or as its home. */
function processesOf(home: string): string[] {
  return readdirSync("/proc")
    .filter((name) => /^\d+$/.test(name))
    .flatMap((pid) => {
      try {
        // Both files are lists of texts separated by NUL. A process that can't be read, such as
        // one of another user, throws here and counts as not found.
        const [command, environment] = ["cmdline", "environ"].map((file) =>
          readFileSync(`/proc/${pid}/${file}`, "utf8"),
        )
        return (command + environment!).includes(home) ? [command!.replaceAll("\0", " ")] : []
      } catch {
        // It has just ended.
        return []
      }
    })
}

test("./start --demo opens on projects of its own, stays on the chosen one, and leaves nothing running", async () => {
  const home = temporaryFolder()
  const userData = join(home, "Orvel démonstration")
  // Both starts share one home, so the second finds what the first has saved. `userData` is not
  // passed to the program: it only tells the harness where to look, and the test fails if `--demo`
  // chooses another folder.
  const start = () => startDesktop(home, [join(ROOT, "start"), "--demo"], {}, userData)

  const first = await start()
  const page = await first.mainWindow()
  await skipSetup(page)
  await page.locator(".project-card").click()
  await page.waitForFunction(() => location.hash.startsWith("#/projets/"))
  await expect.poll(() => activeProject(page)).toContain("Tilleuls")
  const project = await activeProject(page)
  await page.waitForFunction(() => document.fonts.check("1em 'IBM Plex Sans'"))
  await close(page, first, home)

  const second = await start()
  const pageAfter = await second.mainWindow()
  await expect.poll(() => activeProject(pageAfter)).toBe(project)
  await close(pageAfter, second, home)
  // This is the folder that `startDesktop` expects without `--demo`; the demonstration must not
  // have created it.
  expect(existsSync(join(home, "Orvel Brisal"))).toBe(false)
})

test("without its service the window says so, and shows the projects again once it is back", async () => {
  const home = temporaryFolder()
  const desktop = await startDesktop(home, [process.execPath, join(BUILD, "shell/main.js")], {
    ORVEL_DEMO: "1",
  })
  const page = await desktop.mainWindow()
  await skipSetup(page)
  await shows(page, "Tilleuls")

  const backend = lirePid(join(desktop.userData, "backend.pid"))
  // The command and its environment have to be read before the kill, since the `/proc` entry goes
  // with the process.
  const [command, ...values] = nulSeparated(`/proc/${backend}/cmdline`)
  // Splits at the first `=` alone: `A=b=c` gives `["A", "b=c", ""]`, and `slice` drops the empty
  // end. The `s` flag keeps values that hold line breaks whole.
  const environment = Object.fromEntries(
    nulSeparated(`/proc/${backend}/environ`).map((text) => text.split(/=(.*)/s).slice(0, 2)),
  )
  process.kill(backend, "SIGKILL")
  await page.reload()
  await shows(page, "Orvel n’arrive pas à joindre le serveur.")

  const another = spawn(command!, values, { env: environment, stdio: "ignore" })
  onTestFinished(() => void another.kill())
  await vi.waitFor(async () => {
    // It goes with the first click that finds the service.
    await (await page.$('::-p-aria(Réessayer[role="button"])'))?.click()
    // The short limit makes a failed attempt end soon, so that `waitFor` comes round and clicks
    // again.
    await page.waitForSelector(".project-card", { timeout: 500 })
  })
})

/**
 * Each entry ends with a NUL, so `a\0b\0` splits into `a`, `b` and an empty text, which `slice`
 * removes.
 */
const nulSeparated = (file: string) => readFileSync(file, "utf8").split("\0").slice(0, -1)

// The pages of a browser know their service by this port alone.
test.skipIf(await portOccupe(3100))("./start --web shows the same pages in a browser", async () => {
  const home = temporaryFolder()
  const web = spawn(join(ROOT, "start"), ["--web"], {
    stdio: ["ignore", "pipe", "inherit"],
    env: { ...process.env, HOME: home, XDG_CONFIG_HOME: home },
  })
  onTestFinished(() => void web.kill())
  // The address is looked for in the first piece of output only, so it has to be printed at once.
  const [said] = (await once(web.stdout, "data")) as [Buffer]
  const address = /http:\S+/.exec(String(said))![0]
  const browser = await launch({ executablePath: findBrowser(), args: sandboxSwitches() })
  onTestFinished(() => browser.close())
  const page = await browser.newPage()
  await page.goto(address)
  await skipSetup(page)
  await shows(page, "Créez votre premier projet pour commencer.")
  await vi.waitFor(async () => {
    // Sent again at each attempt, as an event that comes before anything listens for it would be
    // lost.
    await page.evaluate(() => window.__bridgeEmitter!.emit("show-open-request", { id: "1" }))
    await page.waitForSelector("::-p-text(Orvel Brisal)", { timeout: 500 })
  })
  web.kill()
  await once(web, "exit")
  // The browser of the test was not given this home, so it isn't counted, although it still runs.
  expect(processesOf(home)).toEqual([])
})

test("an account signs in, and works on the records of its firm", async () => {
  const home = temporaryFolder()
  const identity = await startIdentityService()
  onTestFinished(() => identity.stop())
  const [email, password] = ["anne.martin@moe.test", "Chantier-2026"]
  const { id } = identity.accounts.create({ email, password, tenantId: "moe-martin" })

  const installation = join(home, "installation")
  mkdirSync(installation)
  // The shell and the resources are links to the common build; only the interface is built for
  // this test, because the address and token of the identity service aren't known before it runs.
  for (const part of ["shell", "resources"]) symlinkSync(join(BUILD, part), join(installation, part))
  vi.stubEnv("ORVEL_IDENTITY_URL", identity.url)
  vi.stubEnv("ORVEL_IDENTITY_ANONYMOUS_TOKEN", identity.anonymousToken)
  onTestFinished(() => void vi.unstubAllEnvs())
  await buildPages({ logLevel: "error", build: { outDir: join(installation, "interface") } })

  const desktop = await startDesktop(home, [process.execPath, join(installation, "shell/main.js")], {
    NEXT_PUBLIC_SUPABASE_URL: identity.url,
    NEXT_PUBLIC_SUPABASE_ANON_KEY: identity.anonymousToken,
  })
  const page = await desktop.mainWindow()
  await page.locator("input[type=email]").fill(email)
  await page.locator("input[type=password]").fill(password)
  await page.keyboard.press("Enter")
  await skipSetup(page, id)
  await shows(page, "Créez votre premier projet pour commencer.")
})
