/*
 * Shows one example document at a time in a preview, with the PDF viewer below it both embedded
 * and as a window. The choice lives in the address, so a reload or a shared address brings back
 * the same document. The chosen name is the key of the reading, and Loaded hands the resulting
 * blob and name to the preview.
 */
import { useState } from "react"
import { useSearchParams } from "react-router"
import { BrisalFilePreview } from "../../documents/BrisalFilePreview.tsx"
import { PdfViewer } from "../../documents/viewer/PdfViewer.tsx"
import { Loaded } from "../../loading/Loaded.tsx"
import { useReading } from "../../loading/useReading.ts"
import { useNotice } from "../useNotice.tsx"
import { EXAMPLE_DOCUMENTS, exampleDocument } from "./documents/exampleDocuments.ts"

export function DocumentsExample() {
  // Setting the query replaces all of it, so the buttons below must repeat partie: "documents";
  // without it KitExamples would fall back to its "page" part.
  const [query, setQuery] = useSearchParams()
  const [isOpen, setIsOpen] = useState(false)
  const { dire, avis } = useNotice()
  const chosen = query.get("document") ?? "pdf"
  // The name is both the reading's key and the argument exampleDocument loads from.
  const reading = useReading(chosen, exampleDocument)
  // The embedded viewer loads "pdf" whatever is chosen above, and its fermer does nothing. The
  // second is mounted only while isOpen is true; contenu comes after the spread so that it wins
  // over one from the document.
  return (
    <div className="inner">
      <div className="dec">
        {Object.entries(EXAMPLE_DOCUMENTS).map(([name, { nom }]) => (
          <button
            key={name}
            type="button"
            className="btn sm"
            aria-pressed={name === chosen}
            onClick={() => setQuery({ partie: "documents", document: name })}
          >
            {nom}
          </button>
        ))}
        <button type="button" className="btn sm primary" onClick={() => setIsOpen(true)}>
          Ouvrir la visionneuse
        </button>
      </div>
      <Loaded reading={reading} action="préparer le document">
        {({ blob, nom }) => (
          <div className="card" style={{ height: 600, padding: 0, overflow: "hidden" }}>
            <BrisalFilePreview blob={blob} fileName={nom} />
          </div>
        )}
      </Loaded>
      <PdfViewer
        integree
        titre="Établissements Charbonnier · lot 02 · situation n°9 de mars 2025"
        charger={() => exampleDocument("pdf")}
        fermer={() => undefined}
        c={{ dire }}
      />
      {isOpen && (
        <PdfViewer
          titre="Établissements Charbonnier · lot 02 · situation n°9 de mars 2025"
          charger={async () => ({
            ...(await exampleDocument("pdf")),
            contenu: "75 pages · certificat de paiement puis situation de l’entreprise · signé",
          })}
          fermer={() => setIsOpen(false)}
          c={{ dire }}
        />
      )}
      {avis}
    </div>
  )
}
