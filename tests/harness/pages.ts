import { join } from "node:path"
import { pathToFileURL } from "node:url"
import { launch, type Browser, type Page } from "puppeteer-core"
import { BUILD } from "#tools/build.ts"
import { findProgram } from "#tools/systemPackages.ts"

export interface PagesOptions {
  backendPort: number
  width?: number
  height?: number
  /** Source text of further members of `orvelDesktop`, for pages that need the desktop process. */
  desktop?: string
}

/** The built pages in a headless browser, as a desktop window shows them; the desktop bridge holds only the port. */
export async function openPages(options: PagesOptions): Promise<{ browser: Browser; page: Page }> {
  const browser = await launch({
    executablePath: process.env.ORVEL_BROWSER ?? findProgram(["chromium", "google-chrome", "microsoft-edge"]),
    args: [
      "--allow-file-access-from-files",
      "--disable-background-networking",
      "--disable-component-update",
      "--disable-sync",
      "--disable-quic",
      "--no-first-run",
      "--force-color-profile=srgb",
      // A headless browser has no mouse, and pages would take it for a telephone.
      "--blink-settings=primaryHoverType=2,availableHoverTypes=2,primaryPointerType=4,availablePointerTypes=4",
      ...(process.getuid?.() === 0 ? ["--no-sandbox"] : []),
    ],
    defaultViewport: { width: options.width ?? 1280, height: options.height ?? 860 },
  })
  return { browser, page: await openWindow(browser, options) }
}

/** Another window of the same user. */
export async function openWindow(browser: Browser, options: PagesOptions): Promise<Page> {
  const page = await browser.newPage()
  await page.evaluateOnNewDocument(`
    if (window === window.top) window.orvelDesktop = {
      isDesktop: true, platform: "linux", backendPort: ${options.backendPort},
      zoom: { lire: () => 1, regler: () => 1 },
      localUser: async () => ({ username: "camille", hostname: "poste-chantier" }),
      ${options.desktop ?? ""}
    }
  `)
  return page
}

/**
 * Goes to a hash route of the interface and waits until its requests have ended and its fonts are there. The `examples`
 * build also has the page `/kit`.
 */
export async function visit(
  page: Page,
  route: string,
  build: "interface" | "examples" = "interface",
): Promise<void> {
  const address = `${pathToFileURL(join(BUILD, build, "index.html")).href}#${route}`
  if (page.url().split("#")[0] === address.split("#")[0])
    await page.evaluate((hash) => void (location.hash = hash), route)
  else await page.goto(address)
  // A page that comes in a file of its own draws nothing until it is there.
  await page.waitForSelector("#root > *")
  await page.waitForNetworkIdle({ idleTime: 250, timeout: 15_000 }).catch(() => undefined)
  await page.evaluate(async () => void (await document.fonts.ready))
}
