/*
 * Shows one PDF page inside a div that has the page's proportions before anything is drawn. An
 * observer turns `isNear` on and off as the div nears or leaves the visible area. The drawing
 * effect follows that flag: it puts the canvas in, then empties the div and calls `page.forget()`
 * when the flag falls or the page changes.
 */
import { useEffect, useRef, useState } from "react"
import type { PdfPage } from "../reading/openPdf.ts"
import { PreviewMessage } from "./PreviewMessage.tsx"

/** A page of a PDF: drawn when it comes near what is on screen, given back when it goes away. */
export function PageImage({ page }: { page: PdfPage }) {
  const { number, width, height } = page
  const paper = useRef<HTMLDivElement>(null)
  const [isNear, setIsNear] = useState(false)
  const [isUnreadable, setIsUnreadable] = useState(false)

  useEffect(() => {
    // Several crossings can arrive in one batch, so the last entry is the one that tells the
    // present state.
    const observer = new IntersectionObserver((entries) => setIsNear(entries.at(-1)!.isIntersecting), {
      scrollMargin: "100%",
    })
    observer.observe(paper.current!)
    return () => observer.disconnect()
  }, [])

  useEffect(() => {
    if (!isNear) return
    const sheet = paper.current!
    // A draw that settles after the clean-up must not put its canvas back or flag an error.
    let isCurrent = true
    page.draw().then(
      (canvas) => isCurrent && sheet.replaceChildren(canvas),
      () => isCurrent && setIsUnreadable(true),
    )
    return () => {
      isCurrent = false
      sheet.replaceChildren()
      page.forget()
    }
  }, [page, isNear])

  // The ratio sets the height without a canvas, so emptying a page does not shift the ones below
  // it.
  const size = { width, aspectRatio: `${width} / ${height}` }
  if (isUnreadable) {
    return (
      <div className="bfp-page" style={size}>
        <PreviewMessage isError>La page {number} est illisible.</PreviewMessage>
      </div>
    )
  }
  return <div ref={paper} className="bfp-page" style={size} role="img" aria-label={`Page ${number}`} />
}
