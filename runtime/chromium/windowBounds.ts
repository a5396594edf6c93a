/*
 * Sets a window's size through the browser's protocol and works out which size its rules allow.
 * correctWindowSize reads the current bounds, passes them to correctedSize and sends a new size
 * only if that returns one, so an allowed window is not touched.
 */
import type { Protocol } from "devtools-protocol"
import type { ProtocolConnection } from "../browser/protocolConnection.ts"
import type { WindowOptions } from "../desktopRuntime.ts"

type Bounds = Protocol.Browser.Bounds
type SizeRules = Pick<WindowOptions, "width" | "height" | "minimumWidth" | "minimumHeight" | "resizable">

interface Size {
  width: number
  height: number
}

export async function setWindowSize(
  connection: ProtocolConnection,
  targetId: string,
  bounds: Size,
): Promise<void> {
  const { windowId } = await connection.send("Browser.getWindowForTarget", { targetId })
  await connection.send("Browser.setWindowBounds", { windowId, bounds })
}

/** The browser lets a window be made as small as one likes: it takes back an allowed size once the user lets go. */
export async function correctWindowSize(
  connection: ProtocolConnection,
  targetId: string,
  rules: SizeRules,
): Promise<void> {
  const { bounds } = await connection.send("Browser.getWindowForTarget", { targetId })
  const size = correctedSize(bounds, rules)
  if (size) await setWindowSize(connection, targetId, size)
}

/**
 * Returns null when nothing has to change. With a minimum width of 940, 500 by 700 becomes 940 by
 * 700.
 */
export function correctedSize(bounds: Bounds, rules: SizeRules): Size | null {
  const { width = 0, height = 0, windowState } = bounds
  // A minimized, maximized or fullscreen window keeps its bounds whatever the rules say.
  if (windowState !== "normal") return null
  // Only an explicit false fixes the size; left out, the window counts as resizable and just the
  // minimums apply.
  const isFixed = rules.resizable === false
  const allowed = {
    width: isFixed ? rules.width : Math.max(width, rules.minimumWidth ?? 0),
    height: isFixed ? rules.height : Math.max(height, rules.minimumHeight ?? 0),
  }
  return allowed.width === width && allowed.height === height ? null : allowed
}
