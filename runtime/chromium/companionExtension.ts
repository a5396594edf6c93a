import { mkdirSync, writeFileSync } from "node:fs"
import { join } from "node:path"
import { setTimeout as wait } from "node:timers/promises"
import type { ProtocolConnection, ProtocolSession } from "../browser/protocolConnection.ts"

/**
 * A tiny extension of our own inside the browser. Extensions alone may open a window without tabs or address bar at a
 * given size, and set a page's zoom to any factor; the debugging protocol may do neither.
 */
export interface Companion {
  openWindow(window: { address: string; width: number; height: number }): Promise<OpenedWindow>
  setZoom(tabId: number, factor: number): Promise<void>
}

export interface OpenedWindow {
  tabId: number
}

const MANIFEST = {
  manifest_version: 3,
  name: "Orvel",
  version: "1.0",
  permissions: ["system.display"],
  background: { service_worker: "worker.js" },
}

/** What the extension's worker has of the browser's extension interface, as far as we use it. */
declare const chrome: {
  system: { display: { getInfo(): Promise<{ isPrimary: boolean; workArea: Area }[]> } }
  windows: { create(options: object): Promise<{ tabs: { id: number }[] }> }
  tabs: { setZoom(tabId: number, factor: number): Promise<void> }
}

interface Area {
  left: number
  top: number
  width: number
  height: number
}

const STARTING_PATIENCE_MS = 3000

/** Writes the extension where the browser's start finds it. */
export function writeCompanion(profile: string): string {
  const folder = join(profile, "Orvel")
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, "manifest.json"), JSON.stringify(MANIFEST))
  writeFileSync(join(folder, "worker.js"), "")
  return folder
}

/** Some browsers load it with their start, sooner; the others must be asked. */
export async function loadCompanion(
  connection: ProtocolConnection,
  folder: string,
  workerStarted: Promise<ProtocolSession>,
): Promise<Companion> {
  const { extensions } = await connection.send("Extensions.getExtensions")
  if (!extensions.some(({ path, enabled }) => path === folder && enabled))
    await connection.send("Extensions.loadUnpacked", { path: folder })
  const worker = await Promise.race([workerStarted, rejectLater()])

  async function run<Parameter, Result>(
    work: (parameter: Parameter) => Promise<Result>,
    parameter: Parameter,
  ): Promise<Result> {
    const { result, exceptionDetails } = await worker.send("Runtime.evaluate", {
      expression: `(${work})(${JSON.stringify(parameter)})`,
      awaitPromise: true,
      returnByValue: true,
    })
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
    return result.value as Result
  }

  return {
    openWindow: (window) => run(openCentredWindow, window),
    setZoom: (tabId, factor) => run(applyZoom, { tabId, factor }),
  }
}

async function rejectLater(): Promise<never> {
  await wait(STARTING_PATIENCE_MS, undefined, { ref: false })
  throw new Error("L’extension d’Orvel n’a pas démarré.")
}

// These two run inside the extension, from their source text.

async function openCentredWindow(wanted: {
  address: string
  width: number
  height: number
}): Promise<OpenedWindow> {
  const displays = await chrome.system.display.getInfo()
  const { workArea } = displays.find((display) => display.isPrimary) ?? displays[0]!
  const width = Math.min(wanted.width, workArea.width)
  const height = Math.min(wanted.height, workArea.height)
  const { tabs } = await chrome.windows.create({
    type: "popup",
    url: wanted.address,
    width,
    height,
    left: workArea.left + Math.round((workArea.width - width) / 2),
    top: workArea.top + Math.round((workArea.height - height) / 2),
  })
  return { tabId: tabs[0]!.id }
}

async function applyZoom({ tabId, factor }: { tabId: number; factor: number }): Promise<void> {
  await chrome.tabs.setZoom(tabId, factor)
}
