import createSanitizer from "dompurify"
import {
  cleanStyleDeclarations,
  cleanStyleSheet,
  decodeCssText,
  isFragment,
  neutraliseUrlFunctions,
  reachesOutside,
} from "./cleanStyles.ts"

/** Attributes that may name a colour, a filter… by its address. */
const ADDRESSING_ATTRIBUTES: ReadonlySet<string> = new Set([
  "fill",
  "stroke",
  "filter",
  "mask",
  "clip-path",
  "marker",
  "marker-start",
  "marker-mid",
  "marker-end",
  "cursor",
  "color-profile",
  "fill-opacity",
  "stroke-opacity",
])

let sanitizer: ReturnType<typeof createSanitizer> | undefined

/** A drawing without anything that runs, or that reads an address outside itself. */
export function sanitizeDiagramSvg(svg: string): string {
  sanitizer ??= createDiagramSanitizer()
  return sanitizer.sanitize(svg, {
    USE_PROFILES: { svg: true, svgFilters: true },
    ADD_TAGS: ["style", "use"],
    ADD_ATTR: ["transform", "style", "xmlns", "xmlns:xlink"],
  })
}

/** One of its own: its hooks touch nothing else that the page sanitises. */
function createDiagramSanitizer() {
  const own = createSanitizer(window)
  own.addHook("afterSanitizeElements", (node) => {
    if (node.nodeName.toLowerCase() === "style") node.textContent = cleanStyleSheet(node.textContent ?? "")
  })
  own.addHook("afterSanitizeAttributes", (element) => {
    for (const { name, value } of Array.from(element.attributes)) {
      const cleaned = cleanAttribute(name.toLowerCase(), value)
      if (cleaned === undefined) element.removeAttribute(name)
      else if (cleaned !== value) element.setAttribute(name, cleaned)
    }
  })
  return own
}

/** The value that an attribute may keep; none when it may not stay. */
export function cleanAttribute(name: string, value: string): string | undefined {
  if (/(?:^|:)href$/.test(name)) return isFragment(value) ? value : undefined
  if (name === "style") return cleanStyleDeclarations(value) || undefined
  const decoded = decodeCssText(value)
  const cleaned = neutraliseUrlFunctions(decoded)
  const isAddressing = ADDRESSING_ATTRIBUTES.has(name)
  if (!isAddressing && cleaned === decoded && !reachesOutside(decoded)) return value
  return reachesOutside(cleaned) ? undefined : cleaned
}
