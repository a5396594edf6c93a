/*
 * Shows the pages of a PDF in one column, a batch at a time. `wanted` is how many pages are asked
 * for and `shown` holds those already loaded; an effect fetches the difference and appends it. The
 * button raises `wanted`, which starts that effect again.
 */
import { useEffect, useRef, useState } from "react"
import type { PdfPages } from "../reading/openPdf.ts"
import { PageImage } from "./PageImage.tsx"
import { PreviewMessage } from "./PreviewMessage.tsx"

const BATCH = 30

export function PdfPagesView({ pages }: { pages: PdfPages }) {
  const { count } = pages
  const column = useRef<HTMLDivElement>(null)
  const [shown, setShown] = useState(pages.ready)
  const [wanted, setWanted] = useState(Math.min(BATCH, count))

  useEffect(() => {
    let isCurrent = true
    // Page numbers start at 1: with 30 shown and 60 wanted, this gives 31 to 60.
    const missing = Array.from({ length: wanted - shown.length }, (_, index) => shown.length + 1 + index)
    if (missing.length > 0)
      void Promise.all(missing.map(pages.page)).then((more) => isCurrent && setShown([...shown, ...more]))
    // An answer for an earlier `shown` or `wanted` is dropped, or it would append to a stale list.
    return () => void (isCurrent = false)
  }, [pages, shown, wanted])

  // In a window of its own, the keys scroll the pages at once.
  useEffect(() => {
    // Focus moves only when the dialog itself holds it, so a control already in use keeps it.
    const { activeElement } = document
    if (activeElement?.matches("[role=dialog]") && activeElement.contains(column.current))
      column.current?.focus()
  }, [])

  if (count === 0) return <PreviewMessage>Document PDF vide.</PreviewMessage>
  // Of 70 pages with 60 wanted, 10 are left; at 0 the button goes away.
  const next = Math.min(BATCH, count - wanted)
  return (
    <div ref={column} className="bfp-pdf" tabIndex={0}>
      {shown.map((page) => (
        <PageImage key={page.number} page={page} />
      ))}
      {shown.length < wanted && (
        <PreviewMessage>
          Rendu en cours… {shown.length} page(s) sur {count}.
        </PreviewMessage>
      )}
      {shown.length === wanted && next > 0 && (
        <PreviewMessage>
          {shown.length} page(s) affichée(s) sur {count}.{" "}
          <button type="button" className="bfp-plus" onClick={() => setWanted(wanted + next)}>
            Afficher les {next} pages suivantes
          </button>
        </PreviewMessage>
      )}
    </div>
  )
}
