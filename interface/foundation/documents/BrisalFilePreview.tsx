/*
 * Reads a document held as a `Blob` and hands the result to the view for its kind.
 * `usePreviewContent` starts a reading for each pair of blob and extension and gives nothing until
 * it ends; the component then shows a waiting message, an error or the content. A change of props
 * abandons the reading under way, so a slow old document cannot cover a newer one.
 */
import { useEffect, useState } from "react"
import { useFilePreviewStyles } from "./filePreviewStyles.ts"
import { previewExtension } from "./previewKind.ts"
import { readPreview, type PreviewContent } from "./reading/readPreview.ts"
import { PdfPagesView } from "./views/PdfPagesView.tsx"
import { PreviewMessage } from "./views/PreviewMessage.tsx"
import { SlidesView } from "./views/SlidesView.tsx"
import { WordView } from "./views/WordView.tsx"
import { WorkbookView } from "./views/WorkbookView.tsx"

interface BrisalFilePreviewProps {
  blob: Blob
  fileName: string
}

/** Shows a document that the page holds, for reading only; its name tells what it is. Takes the size of its parent. */
export function BrisalFilePreview({ blob, fileName }: BrisalFilePreviewProps) {
  useFilePreviewStyles()
  // Both hooks run before the early returns, as React needs the same hooks in the same order at
  // each render.
  const content = usePreviewContent(blob, previewExtension(fileName))
  if (!content) return <PreviewMessage>Préparation de l'aperçu…</PreviewMessage>
  if (content === "failure") {
    return (
      <PreviewMessage isError>
        Aperçu impossible pour ce document. Utilise « Télécharger » pour l'ouvrir dans son application.
      </PreviewMessage>
    )
  }
  // Each kind carries its own fields, and the switch on `kind` is what lets TypeScript reach them.
  switch (content.kind) {
    case "pdf":
      return <PdfPagesView pages={content.pages} />
    case "excel":
      return <WorkbookView sheets={content.sheets} />
    case "word":
      return <WordView html={content.html} fileName={fileName} />
    case "ppt":
      return <SlidesView slides={content.slides} />
    case "image":
      return (
        <div className="bfp-imgwrap">
          <img className="bfp-img" src={content.address} alt={fileName} />
        </div>
      )
    case "text":
      // React inserts the text as text, so markup inside a file is displayed and not interpreted.
      return <pre className="bfp-text">{content.text}</pre>
  }
}

/** Nothing while the document is read. */
function usePreviewContent(blob: Blob, extension: string): PreviewContent | "failure" | undefined {
  // The content is stored with the blob and extension it was read from, so that it can be
  // recognised as stale.
  const [read, setRead] = useState<{ of: Blob; as: string; content: PreviewContent | "failure" }>()
  useEffect(() => {
    const life = new AbortController()
    readPreview(blob, extension, life.signal)
      .catch((error: unknown) => {
        // A failure after the abort is expected and not logged. Catching before `then` turns a
        // failure into content that takes the same path as a success.
        if (!life.signal.aborted) console.warn("[aperçu]", error)
        return "failure" as const
      })
      .then((content) => {
        // The reading may finish despite the abort, so the signal is checked again before the
        // state is set.
        if (!life.signal.aborted) setRead({ of: blob, as: extension, content })
      })
    return () => life.abort()
  }, [blob, extension])
  // Right after a change of props, the state still holds the previous document until the new
  // reading ends. This comparison hides it from the very first render, which the abort alone would
  // not do.
  return read?.of === blob && read.as === extension ? read.content : undefined
}
