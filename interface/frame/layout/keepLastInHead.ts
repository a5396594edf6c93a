/** Puts the style after every other, also those added later; answers the function that takes it away. */
export function keepLastInHead(style: HTMLStyleElement): () => void {
  const isStyle = (node: Node) => node instanceof HTMLStyleElement || node instanceof HTMLLinkElement
  const observer = new MutationObserver((changes) => {
    const isOvertaken = changes.some(({ addedNodes }) =>
      [...addedNodes].some((node) => node !== style && isStyle(node)),
    )
    if (isOvertaken && document.head.lastElementChild !== style) document.head.append(style)
  })
  document.head.append(style)
  observer.observe(document.head, { childList: true })
  return () => {
    observer.disconnect()
    style.remove()
  }
}
