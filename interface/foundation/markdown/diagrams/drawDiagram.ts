import mermaid from "mermaid"
import { makeSvgResponsive } from "./makeSvgResponsive.ts"
import { sanitizeDiagramSvg } from "./sanitizeDiagramSvg.ts"

export interface Drawing {
  svg: string
  /** In pixels, at its natural size. */
  width: number
}

let themeInForce: string | undefined

function initDiagramRenderer(theme: string): void {
  if (theme === themeInForce) return
  mermaid.initialize({
    startOnLoad: false,
    securityLevel: "strict",
    suppressErrorRendering: true,
    theme: theme === "dark" ? "dark" : "default",
    fontFamily: "inherit",
  })
  themeInForce = theme
}

/** In a file of its own, with the renderer: most texts have no diagram. Rejects a source that is none. */
export async function drawDiagram(id: string, source: string, theme: string): Promise<Drawing> {
  initDiagramRenderer(theme)
  const { svg, width } = await mermaid.render(`${id}-${Date.now()}`, source)
  return { svg: makeSvgResponsive(sanitizeDiagramSvg(svg)), width }
}
