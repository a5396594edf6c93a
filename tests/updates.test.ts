/*
 * Builds two versions of the application from a copy of its sources, serves the packages over
 * local HTTP, and drives the older one through its update. The feed is first made to spoil the
 * packages, then to serve them intact, and the installation folder is read in between to see what
 * changed on disk. The settings name the address of the feed, so the server has to listen before
 * the packages are built.
 */
import { execFile } from "node:child_process"
import { once } from "node:events"
import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from "node:fs"
import { createServer } from "node:http"
import type { AddressInfo } from "node:net"
import { tmpdir } from "node:os"
import { join, relative } from "node:path"
import { promisify } from "node:util"
import type { Page } from "puppeteer-core"
import { expect, onTestFinished, test } from "vitest"
import { takeMailPorts } from "#mail-bridges/testing/takeMailPorts.ts"
import { ROOT } from "#tools/build.ts"
import { startDesktop } from "./harness/desktopApplication.ts"

/** A copy of the sources, whose version the test may raise as a release does. */
function copySources(): string {
  const folder = mkdtempSync(join(tmpdir(), "orvel-updates-"))
  onTestFinished(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }))
  // The pattern covers the whole relative path, so only these entries at the root are left out; a
  // folder named `build` deeper down is copied.
  const left = /^(node_modules|build|tests|\.git)$/
  cpSync(ROOT, folder, { recursive: true, filter: (path) => !left.test(relative(ROOT, path)) })
  // The dependencies are linked instead of copied. Removing the folder at the end removes the
  // link, not what it points to.
  symlinkSync(join(ROOT, "node_modules"), join(folder, "node_modules"))
  return folder
}

async function packageVersion(sources: string, version: string, settings: string): Promise<void> {
  const file = join(sources, "package.json")
  writeFileSync(file, JSON.stringify({ ...JSON.parse(readFileSync(file, "utf8")), version }))
  await promisify(execFile)("npm", ["run", "package"], {
    cwd: sources,
    env: { ...process.env, ORVEL_CLOUD_CONFIG: settings, ORVEL_UPDATE_KEY: "" },
  })
}

/** Serves a folder. While it is `spoiled`, one byte of each package is another one. */
async function serve(folder: () => string) {
  const server = createServer((request, response) => {
    try {
      const bytes = readFileSync(join(folder(), request.url!))
      // Flipping the lowest bit of the middle byte keeps the length of the package, so only its
      // content can betray the damage. `feed` is declared further down, but it is set before
      // anyone knows the address to call.
      if (feed.spoiled && request.url!.endsWith(".zst")) bytes[bytes.length >> 1]! ^= 1
      response.end(bytes)
    } catch {
      response.writeHead(404).end()
    }
  }).listen(0, "127.0.0.1")
  // Port 0 lets the system choose, and the real port can be read only once the server listens.
  await once(server, "listening")
  onTestFinished(() => void server.close())
  const feed = { spoiled: false, address: `http://127.0.0.1:${(server.address() as AddressInfo).port}` }
  return feed
}

const press = (page: Page, testid: string) => page.locator(`[data-testid=${testid}]`).click()
const shows = (page: Page, text: string) => page.waitForSelector(`[data-testid=maj-texte]::-p-text(${text})`)

test("a version refuses the next one while it arrives spoiled, then makes way for it", async () => {
  const sources = copySources()
  const packages = join(sources, "build/packages")
  const feed = await serve(() => packages)
  const settings = join(sources, "settings.json")
  writeFileSync(settings, JSON.stringify({ gatewayOrigin: feed.address }))
  await packageVersion(sources, "1.0.0", settings)
  await packageVersion(sources, "1.1.0", settings)

  const installation = join(
    packages,
    readdirSync(packages).find((name) => name.startsWith("orvel-1.0.0"))!,
  )
  // The disk is read again at each call, so every check sees the state of that moment.
  const installed = () => ({
    versions: readdirSync(join(installation, "versions")),
    started: readFileSync(join(installation, "version"), "utf8"),
  })
  await takeMailPorts()
  const { ended, mainWindow } = await startDesktop(sources, [join(installation, "orvel")])

  const before = await mainWindow()
  await before.evaluate(() => {
    localStorage.setItem("orvel_setup_completed:local-owner", "1")
    localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
  })
  // The page starts again with the two entries above already in its storage.
  await before.reload()
  await press(before, "maj-entree")
  await shows(before, "Version 1.0.0 installée.")

  feed.spoiled = true
  await press(before, "maj-rechercher")
  await shows(before, "La recherche de mise à jour n’a pas abouti.")
  // After the spoiled download no other version may lie in the folder, and the one to start must
  // be unchanged.
  expect(installed()).toEqual({ versions: ["1.0.0"], started: "1.0.0\n" })

  feed.spoiled = false
  await press(before, "maj-rechercher")
  await shows(before, "La version 1.1.0 est prête à être installée (version actuelle : 1.0.0).")
  // Being ready is not being installed: the version to start changes only after the button is
  // pressed.
  expect(installed().started).toBe("1.0.0\n")
  // The listener is in place before the press; added afterwards, it could miss the disconnection
  // and wait for ever.
  const closed = new Promise((resolve) => before.browser().once("disconnected", resolve))
  await press(before, "maj-installer")
  await closed

  // The former page went away with its browser, so the window has to be looked up again.
  const after = await mainWindow()
  await press(after, "maj-entree")
  await shows(after, "Version 1.1.0 installée.")
  expect(installed().started).toBe("1.1.0\n")
  await after.evaluate(() => window.close())
  expect(await ended).toEqual([0, null])
})
