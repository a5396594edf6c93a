/*
 * Shows a PDF under a title, with a button to save it, either in a window over the screen or in
 * place. `useReading` runs `charger`, and its document or its error decides what the header and
 * the body show. Saving passes that same document to `savePdf`, so nothing is loaded again. Both
 * forms share one section; the window adds a layer, a backdrop and a close button around it.
 */
import clsx from "clsx"
import { FinancialLayer } from "../../kit/FinancialLayer.tsx"
import { ModalBackdrop } from "../../kit/overlays/ModalBackdrop.tsx"
import { useReading } from "../../loading/useReading.ts"
import { BrisalFilePreview } from "../BrisalFilePreview.tsx"
import { useFilePreviewStyles } from "../filePreviewStyles.ts"
import { PreviewMessage } from "../views/PreviewMessage.tsx"
import { savePdf, type NoticeTarget, type ViewerDocument } from "./savePdf.ts"

interface PdfViewerProps {
  /**
   * Also the accessible name of the section, by which screen readers announce it.
   */
  titre: string
  /** Called once, when the viewer opens. */
  charger: () => Promise<ViewerDocument>
  /**
   * Without effect when `integree` is set: neither the close button nor the backdrop is drawn
   * then.
   */
  fermer: () => void
  /** Drawn in its place rather than in a window over the screen. */
  integree?: boolean
  /**
   * Handed on to `savePdf` as it is.
   */
  c: NoticeTarget
}

export function PdfViewer({ titre, charger, fermer, integree = false, c }: PdfViewerProps) {
  useFilePreviewStyles()
  // The name hides the global `document` in the rest of this component.
  const { data: document, error } = useReading("document", charger)
  // Used as long as there is no document: the header and the body then show the same sentence, and
  // an error changes both at once.
  const waiting =
    error === undefined ? "Préparation du PDF…" : "Le PDF n’a pas pu être ouvert. Réessayez dans un instant."

  // The role, `aria-modal` and `tabIndex` change together. A window is a modal dialog that code
  // can focus without adding a stop for the Tab key; in place, it is a plain region of the page.
  // The header falls back on the file's name when `contenu` is missing or empty.
  const viewer = (
    <section
      className={clsx("visionneuse", integree && "vis-integree")}
      role={integree ? "region" : "dialog"}
      aria-modal={integree ? undefined : true}
      aria-label={titre}
      tabIndex={integree ? undefined : -1}
      data-testid="financier-visionneuse"
      data-lecture-ok="consultation"
    >
      <header className="vis-tete">
        <div className="vis-t">
          <b data-testid="financier-visionneuse-titre">{titre}</b>
          <span className="sub">{document ? document.contenu || document.nom : waiting}</span>
        </div>
        <button
          type="button"
          className={clsx("btn", integree ? "sm" : "primary")}
          data-testid="financier-visionneuse-telecharger"
          disabled={!document}
          onClick={() => document && void savePdf(c, document)}
        >
          Télécharger le PDF
        </button>
        {!integree && (
          <button
            type="button"
            className="btn ghost vis-fermer"
            data-testid="financier-visionneuse-fermer"
            aria-label="Fermer"
            title="Fermer (Échap)"
            onClick={fermer}
          >
            ✕
          </button>
        )}
      </header>
      <div className="vis-corps">
        {document ? (
          <BrisalFilePreview blob={document.blob} fileName={document.nom} />
        ) : (
          <PreviewMessage isError={error !== undefined}>{waiting}</PreviewMessage>
        )}
      </div>
    </section>
  )
  // In place, the section goes out bare: a backdrop would cover the page it belongs to and let
  // Escape call `fermer`.
  if (integree) return viewer
  return (
    <FinancialLayer>
      <ModalBackdrop onCloseRequest={fermer}>{viewer}</ModalBackdrop>
    </FinancialLayer>
  )
}
