/** Style text of a drawing that a stranger may have written: it may point within the drawing and nowhere else. */

const URL_FUNCTION = String.raw`(?<![\w-])(?:url|src|image|image-set|-webkit-image-set)\(`
const FRAGMENT = String.raw`#[\w.:-]+`
const WHOLE_URL_FUNCTION = new RegExp(String.raw`${URL_FUNCTION}\s*(["']?)([^"')]*)\1\s*\)`, "gi")
const OUTSIDE_URL_FUNCTION = new RegExp(String.raw`${URL_FUNCTION}(?!\s*(["']?)${FRAGMENT}\1\s*\))`, "i")
const ONLY_FRAGMENT = new RegExp(`^${FRAGMENT}$`)
const FORBIDDEN = /javascript:|data:|vbscript:|@import/i

export function isFragment(address: string): boolean {
  return ONLY_FRAGMENT.test(address.trim())
}

/** Whether a decoded and neutralised text may still reach outside. */
export function reachesOutside(text: string): boolean {
  return FORBIDDEN.test(text) || OUTSIDE_URL_FUNCTION.test(text)
}

/** Style text as a browser understands it, without comments and escapes. */
export function decodeCssText(text: string): string {
  const decoded = text
    .replace(/\/\*[^]*?\*\//g, "")
    .replace(/\\(?:\r\n|[\n\r\f])/g, "")
    .replace(
      /\\(?:([\da-f]{1,6})(?:\r\n|[ \t\r\n\f])?|([^]))/gi,
      (_escape, code?: string, character = "") => {
        if (!code) return character
        const point = parseInt(code, 16)
        return point > 0 && point <= 0x10ffff ? String.fromCodePoint(point) : ""
      },
    )
  // What an escaped backslash hid would be an escape again once the browser reads the result.
  return decoded === text ? text : decodeCssText(decoded)
}

export function neutraliseUrlFunctions(text: string): string {
  return text.replace(WHOLE_URL_FUNCTION, (written, _quote, target: string) =>
    isFragment(target) ? written : "none",
  )
}

export function cleanStyleDeclarations(text: string): string {
  return neutraliseUrlFunctions(decodeCssText(text))
    .split(";")
    .map((declaration) => declaration.trim())
    .filter((declaration) => declaration && !reachesOutside(declaration))
    .join("; ")
}

export function cleanStyleSheet(text: string): string {
  const withoutImports = decodeCssText(text).replace(/@import[^;}]*[;}]?/gi, "")
  const cleaned = neutraliseUrlFunctions(withoutImports).replace(/[^;{}]+/g, (part) =>
    OUTSIDE_URL_FUNCTION.test(part) ? "" : part,
  )
  return reachesOutside(cleaned) ? "" : cleaned
}
