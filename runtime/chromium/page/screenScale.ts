import type { ProtocolSession } from "../../browser/protocolConnection.ts"

/**
 * Device pixels for one unzoomed page pixel: what a page needs to read its zoom from its own pixel ratio. Before the
 * page loads only the screen can tell.
 */
export async function readScreenScale(page: ProtocolSession): Promise<number> {
  try {
    const { screenInfos } = await page.send("Emulation.getScreenInfos")
    return (screenInfos.find(({ isPrimary }) => isPrimary) ?? screenInfos[0])?.devicePixelRatio ?? 1
  } catch {
    return 1
  }
}

/** Once it has loaded, exact on whichever screen the window stands. */
export async function measureScreenScale(page: ProtocolSession): Promise<number> {
  const { cssVisualViewport } = await page.send("Page.getLayoutMetrics")
  const { result } = await page.send("Runtime.evaluate", { expression: "devicePixelRatio" })
  return Number(result.value) / (cssVisualViewport.zoom ?? 1)
}
