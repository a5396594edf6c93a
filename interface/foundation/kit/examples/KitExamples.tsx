/*
 * Serves as the gallery of the kit: a row of tabs built from one table of examples, and below it
 * the example that is chosen. The choice is kept in the address under partie, so each example can
 * be opened directly. Adding an entry to the table is enough to get both its tab and its screen.
 */
import { useSearchParams } from "react-router"
import { ModulePage } from "../ModulePage.tsx"
import { AnswerExample } from "./texts/AnswerExample.tsx"
import { BlocksExample } from "./BlocksExample.tsx"
import { ChartsExample } from "./ChartsExample.tsx"
import { ComponentKitExample } from "./ComponentKitExample.tsx"
import { EditorExample } from "./texts/EditorExample.tsx"
import { DocumentsExample } from "./DocumentsExample.tsx"
import { FormsExample } from "./FormsExample.tsx"
import { LoadingExample } from "./LoadingExample.tsx"
import { PageExample } from "./PageExample.tsx"
import { RightsExample } from "./RightsExample.tsx"
import { StrangersExample } from "./texts/StrangersExample.tsx"
import { TablesExample } from "./TablesExample.tsx"
import { WritingExample } from "./texts/WritingExample.tsx"

/** Each part of the screens in its states; a part shared by the screens is added here when it is written. */
const EXAMPLES = {
  page: { titre: "Page", Example: PageExample },
  tables: { titre: "Tableaux", Example: TablesExample },
  formulaires: { titre: "Formulaires et fenêtres", Example: FormsExample },
  blocs: { titre: "Petites pièces", Example: BlocksExample },
  graphiques: { titre: "Graphiques", Example: ChartsExample },
  documents: { titre: "Documents", Example: DocumentsExample },
  droits: { titre: "Droits", Example: RightsExample },
  lecture: { titre: "Lecture", Example: LoadingExample },
  textes: { titre: "Textes", Example: AnswerExample },
  ecriture: { titre: "Écriture", Example: WritingExample },
  inconnus: { titre: "Textes d’inconnus", Example: StrangersExample },
  editeur: { titre: "Éditeur", Example: EditorExample },
  composants: { titre: "Composants", Example: ComponentKitExample },
}

export default function KitExamples() {
  const [query, setQuery] = useSearchParams()
  // No partie means "page". The cast only tells the compiler what the next line relies on: the
  // value must be a key of EXAMPLES.
  const chosen = (query.get("partie") ?? "page") as keyof typeof EXAMPLES
  // The capital letter matters, since JSX would take a lower-case name for an HTML tag.
  const { Example } = EXAMPLES[chosen]
  // Only the chosen example is mounted, so changing tab discards the state of the one before. A
  // click sets the query to partie alone, which also drops the document chosen in the documents
  // part.
  return (
    <ModulePage name="kit-exemples">
      <nav className="soustabs" role="tablist" style={{ padding: "12px 32px 0" }}>
        {Object.entries(EXAMPLES).map(([partie, { titre }]) => (
          <button
            key={partie}
            type="button"
            role="tab"
            className="soustab"
            aria-selected={partie === chosen}
            onClick={() => setQuery({ partie })}
          >
            {titre}
          </button>
        ))}
      </nav>
      <Example />
    </ModulePage>
  )
}
