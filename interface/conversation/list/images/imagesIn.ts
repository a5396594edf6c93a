/** The loaded images within an element, isolated texts included, in the order of the page. */
export function imagesIn(root: ParentNode): HTMLImageElement[] {
  return [...root.querySelectorAll<HTMLElement>("img, .markdown-shadow")].flatMap((element) => {
    if (element instanceof HTMLImageElement) return element.naturalWidth > 0 ? element : []
    return element.shadowRoot ? imagesIn(element.shadowRoot) : []
  })
}

/** The image that a click means, unless it belongs to a link. */
export function pressedImage(event: Event): HTMLImageElement | undefined {
  const path = event.composedPath().filter((element) => element instanceof Element)
  if (path.some((element) => element.matches("a[href]"))) return undefined
  // The component kit lays a cover over its images.
  const pressed = path.find((element) => element.matches("img, .ant-image"))
  const image = pressed?.matches("img") ? pressed : pressed?.querySelector("img")
  return image instanceof HTMLImageElement && image.naturalWidth > 0 ? image : undefined
}
