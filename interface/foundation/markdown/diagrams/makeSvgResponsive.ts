/**
 * Lets a drawing shrink with its box by adding declarations to the style of its first svg tag,
 * after those already there, so that its own `max-width` gives way.
 */
const RESPONSIVE = "max-width: 100%; height: auto; display: block;"

export function makeSvgResponsive(svg: string): string {
  return svg.replace(/<svg\b[^>]*>/i, (tag) =>
    /\sstyle="/i.test(tag)
      ? tag.replace(/(\sstyle=")([^"]*)"/i, (_style, start: string, declarations: string) => {
          // A final semicolon is removed first, so that joining doesn't double it.
          const before = declarations.trim().replace(/;$/, "")
          return `${start}${before ? `${before}; ` : ""}${RESPONSIVE}"`
        })
      : tag.replace(/\/?>$/, (end) => ` style="${RESPONSIVE}"${end}`),
  )
}
