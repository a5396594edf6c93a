import type { ApplicationMenu, MenuEntry } from "../../desktopRuntime.ts"
import type { PageWindow } from "../pageWindow.ts"

/** The window whose menu was used, and what its entries may act on. */
export interface MenuTarget {
  window: Pick<PageWindow, "connection" | "page" | "targetId">
  setZoom(factor: number): void
  bringAllToFront(): void
  showAbout(): void
  quit(): void
}

interface Role {
  /** As shown beside the label, with the system's own name for the main key. */
  shortcut?: string
  perform(target: MenuTarget): Promise<unknown> | void
}

const MAIN_KEY = process.platform === "darwin" ? "Cmd" : "Ctrl"

/** The roles that this platform can play; an entry with another role is left out of the menu. */
const ROLES: Record<string, Role> = {
  undo: { shortcut: `${MAIN_KEY}+Z`, perform: edit("undo") },
  redo: { shortcut: `${MAIN_KEY}+Maj+Z`, perform: edit("redo") },
  cut: { shortcut: `${MAIN_KEY}+X`, perform: edit("cut") },
  copy: { shortcut: `${MAIN_KEY}+C`, perform: edit("copy") },
  paste: { shortcut: `${MAIN_KEY}+V`, perform: edit("paste") },
  selectAll: { shortcut: `${MAIN_KEY}+A`, perform: edit("selectAll") },
  resetZoom: { shortcut: `${MAIN_KEY}+0`, perform: ({ setZoom }) => setZoom(1) },
  zoomIn: { shortcut: `${MAIN_KEY}++`, perform: zoom(1) },
  zoomOut: { shortcut: `${MAIN_KEY}+-`, perform: zoom(-1) },
  togglefullscreen: { shortcut: "F11", perform: toggleState("fullscreen") },
  reload: { shortcut: `${MAIN_KEY}+R`, perform: ({ window }) => window.page.send("Page.reload", {}) },
  toggleDevTools: {
    shortcut: `${MAIN_KEY}+Maj+I`,
    perform: ({ window }) => window.connection.send("Target.openDevTools", { targetId: window.targetId }),
  },
  minimize: { shortcut: `${MAIN_KEY}+M`, perform: toggleState("minimized") },
  zoom: { perform: toggleState("maximized") },
  front: { perform: ({ bringAllToFront }) => bringAllToFront() },
  close: { shortcut: `${MAIN_KEY}+W`, perform: ({ window }) => window.page.send("Page.close") },
  about: { perform: ({ showAbout }) => showAbout() },
  quit: { shortcut: `${MAIN_KEY}+Q`, perform: ({ quit }) => quit() },
}

export type DrawnEntry = { separator: true } | { role: string; label: string; shortcut: string }
export interface DrawnMenu {
  label: string
  entries: DrawnEntry[]
}

/** The menu as the page draws it: entries that can't work are left out, and the separators that lose their purpose. */
export function drawnMenus({ menus }: ApplicationMenu): DrawnMenu[] {
  return menus
    .map(({ label, entries }) => ({ label, entries: withoutLooseSeparators(entries.flatMap(drawnEntry)) }))
    .filter(({ entries }) => entries.length > 0)
}

function drawnEntry(entry: MenuEntry): DrawnEntry[] {
  if ("separator" in entry) return [entry]
  const role = ROLES[entry.role]
  return role ? [{ ...entry, shortcut: role.shortcut ?? "" }] : []
}

function withoutLooseSeparators(entries: DrawnEntry[]): DrawnEntry[] {
  return entries.filter(
    (entry, index) =>
      !("separator" in entry) ||
      (index > 0 &&
        !("separator" in entries[index - 1]!) &&
        entries.slice(index).some((next) => "role" in next)),
  )
}

export async function performRole(role: string, target: MenuTarget): Promise<void> {
  await ROLES[role]?.perform(target)
}

/** The browser's own editing commands, on whatever has the focus: they use the real clipboard. */
function edit(command: string): Role["perform"] {
  return async ({ window: { page } }) => {
    await page.send("Input.dispatchKeyEvent", { type: "keyDown", commands: [command] })
    await page.send("Input.dispatchKeyEvent", { type: "keyUp" })
  }
}

/** The steps of the browser's own zoom keys. */
const ZOOM_STEPS = [0.5, 0.67, 0.75, 0.8, 0.9, 1, 1.1, 1.25, 1.5, 1.75, 2, 2.5, 3]

export function nextZoom(factor: number, direction: 1 | -1): number {
  const isBeyond = (step: number) => (step - factor) * direction > 0.005
  return (direction > 0 ? ZOOM_STEPS.find(isBeyond) : ZOOM_STEPS.findLast(isBeyond)) ?? factor
}

function zoom(direction: 1 | -1): Role["perform"] {
  return async ({ window: { page }, setZoom }) => {
    const { cssVisualViewport } = await page.send("Page.getLayoutMetrics")
    setZoom(nextZoom(cssVisualViewport.zoom ?? 1, direction))
  }
}

function toggleState(state: "fullscreen" | "minimized" | "maximized"): Role["perform"] {
  return async ({ window: { connection, targetId } }) => {
    const { windowId, bounds } = await connection.send("Browser.getWindowForTarget", { targetId })
    const windowState = bounds.windowState === state ? "normal" : state
    await connection.send("Browser.setWindowBounds", { windowId, bounds: { windowState } })
  }
}
