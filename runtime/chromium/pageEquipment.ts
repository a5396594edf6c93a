/*
 * Sets up a window's browser page: background colour, script switch, the channel to the page's
 * bridge and the scripts of a separate world. A window without a bridge script gets neither
 * channel nor window scripts. What the page or those scripts say comes back through two bindings
 * and ends in the services or in the window's navigation rules.
 */
import { randomBytes } from "node:crypto"
import type { Protocol } from "devtools-protocol"
import type { DesktopWindow } from "../desktopRuntime.ts"
import type { DrawnMenu } from "./menu/menuRoles.ts"
import { menuSource } from "./menu/menuScript.ts"
import type { BytesServer } from "./page/bytesServer.ts"
import { mannersSource, type WindowMessage } from "./page/mannersScript.ts"
import { openPageChannel, type PageChannel } from "./page/pageChannel.ts"
import type { PageWindow } from "./pageWindow.ts"
import { guardWorkerFiles } from "./workerFiles.ts"

/** What a window's page may ask of the rest of the runtime. */
export interface PageServices {
  menus: DrawnMenu[]
  screenScale: Promise<number>
  bytesServer: BytesServer
  answer(window: DesktopWindow, channel: string, values: unknown[]): unknown
  setZoom(window: PageWindow, factor: number): void
  performRole(role: string, window: PageWindow): void
}

/** The browser keeps the window's own scripts in a world apart: the page shares its elements with them, and no object. */
const WINDOW_WORLD = "orvel-window"

/** Puts in place what a page must find from its first script on. Answers once the browser has it all. */
export async function equipPage(window: PageWindow, services: PageServices): Promise<PageChannel | null> {
  const { page, connection, options } = window
  page.tell("Emulation.setDefaultBackgroundColorOverride", { color: readColour(options.backgroundColour) })
  guardWorkerFiles(connection, page, options.address)
  // Only an explicit false turns scripts off; undefined leaves them on.
  if (options.scripts === false) await page.send("Emulation.setScriptExecutionDisabled", { value: true })
  if (options.bridgeScript === undefined) return null

  // The scale is awaited before the channel opens, because the port's source text is built with
  // it.
  const channel = openPageChannel(page, {
    bridgeScript: options.bridgeScript,
    pageArguments: options.pageArguments ?? [],
    screenScale: await services.screenScale,
    bytesServer: services.bytesServer,
    answer: (name, values) => services.answer(window, name, values),
    setZoom: (factor) => services.setZoom(window, factor),
    openWindow: (address) => options.navigation?.newWindow(address),
  })
  const expression = `document.title = ${JSON.stringify(options.title)}`
  // Runs again for each document the page loads, so this title replaces the one in the page's
  // HTML.
  page.on("Page.domContentEventFired", () => page.tell("Runtime.evaluate", { expression }))
  await addWindowScripts(window, services)
  return channel
}

async function addWindowScripts(window: PageWindow, services: PageServices): Promise<void> {
  const { page, options } = window
  const binding = `orvel_${randomBytes(12).toString("hex")}`
  // The page channel's binding raises the same event on this session, so the name tells the two
  // apart.
  page.on("Runtime.bindingCalled", ({ name, payload }) => {
    if (name !== binding) return
    const message = JSON.parse(payload) as WindowMessage
    if ("role" in message) services.performRole(message.role, window)
    else options.navigation?.newWindow(message.newWindow)
  })
  // Bound to the named world, it doesn't appear among the page's own globals.
  page.tell("Runtime.addBinding", { name: binding, executionContextName: WINDOW_WORLD })
  const sources = [
    mannersSource(binding, services.menus),
    menuSource(binding, services.menus, process.platform),
  ]
  // Awaited, unlike the tell above: the scripts run only in documents created after the browser
  // has taken them.
  await Promise.all(
    sources.map((source) =>
      page.send("Page.addScriptToEvaluateOnNewDocument", { source, worldName: WINDOW_WORLD }),
    ),
  )
}

/**
 * Expects six digits after the "#": "#26262b" is cut into "26", "26" and "2b", giving 38, 38 and
 * 43. The short "#fff" would give 255, 15 and NaN.
 */
function readColour(hexadecimal: string): Protocol.DOM.RGBA {
  const [r, g, b] = [1, 3, 5].map((start) => Number.parseInt(hexadecimal.slice(start, start + 2), 16))
  return { r: r!, g: g!, b: b!, a: 1 }
}
