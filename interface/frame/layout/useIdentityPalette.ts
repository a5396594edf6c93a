import { useInsertionEffect } from "react"
import { paletteStyleText } from "#interface/foundation/theme/palette.ts"
import { usePalette } from "#interface/foundation/theme/paletteStore.ts"

/** Lays the user's three colours over the pages. */
export function useIdentityPalette(): void {
  const palette = usePalette()
  // Before the first paint of the layout: no page shows in the default colours, then in the user's.
  useInsertionEffect(() => {
    const root = document.documentElement
    root.setAttribute("data-orvel-identite", "orvel")
    root.removeAttribute("data-orvel-presentation")
    const style = document.createElement("style")
    style.setAttribute("data-orvel-palette", "true")
    style.textContent = paletteStyleText(palette)
    document.head.append(style)
    // Lent by index.html until now.
    document.body.style.removeProperty("--orvel-papier")
    return () => style.remove()
  }, [palette])
}
