import { useInsertionEffect } from "react"
import FILE_PREVIEW_CSS from "./filePreview.css?raw"

/** Documents are shown in screens of every kind: their styles come with the first of them. */
export function useFilePreviewStyles(): void {
  useInsertionEffect(() => injectFilePreviewStyles(document), [])
}

function injectFilePreviewStyles(page: Document): void {
  if (page.head.querySelector("style[data-bfp-style]")) return
  const style = page.createElement("style")
  style.setAttribute("data-bfp-style", "")
  style.textContent = FILE_PREVIEW_CSS
  page.head.append(style)
}
