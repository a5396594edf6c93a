/*
 * Draws a mermaid source in the same frame as other code, with a switch between the diagram and
 * its source. `useDrawing` supplies the drawing, and its state decides what fills the frame: the
 * diagram, a loading sign or the source text. The switch appears once there is a drawing, and a
 * further button can open the same source in the preview panel.
 */
import { PanelRightOpen } from "lucide-react"
import { useState, type CSSProperties } from "react"
import { useTranslation } from "react-i18next"
import { usePreviewContext } from "../../preview/PreviewProvider.tsx"
import { CodeBox } from "../code/CodeBox.tsx"
import { CodeText } from "../code/CodeText.tsx"
import { PressButton } from "../code/PressButton.tsx"
import { useDrawing } from "./useDrawing.ts"

const LONGEST_TITLE = 48
/** A wide drawing shrinks to this part of its size, then scrolls. */
const SMALLEST_SCALE = 0.65

interface MermaidBlockProps {
  code: string
  style?: CSSProperties
  showOpenInPanelButton?: boolean
}

/** A diagram, with its source one press away; a source that can't be drawn shows as it is. */
export function MermaidBlock({ code, style, showOpenInPanelButton = true }: MermaidBlockProps) {
  const { t } = useTranslation()
  const { drawing, isLoading } = useDrawing(code)
  const [view, setView] = useState<"preview" | "source">("preview")
  // A failed source has neither a drawing nor a loading state, so it falls through to the plain
  // code, without the switch. For a drawing 1000 px wide the clamp gives 650 to 1000 px: a frame
  // of 800 px shows it at 800, one of 500 px at 650.
  return (
    <CodeBox
      language="mermaid"
      copied={code}
      copyTestId="mermaid-copy"
      style={style}
      left={
        drawing &&
        (["preview", "source"] as const).map((name) => (
          <PressButton key={name} aria-pressed={view === name} onPress={() => setView(name)}>
            {t(`preview.${name}`)}
          </PressButton>
        ))
      }
      right={showOpenInPanelButton && <OpenInPanel code={code} />}
    >
      {drawing && view === "preview" ? (
        <div className="diagram" data-testid="mermaid-diagram">
          <div
            style={{ width: `clamp(${drawing.width * SMALLEST_SCALE}px, 100%, ${drawing.width}px)` }}
            dangerouslySetInnerHTML={{ __html: drawing.svg }}
          />
        </div>
      ) : isLoading && view === "preview" ? (
        <div className="diagram-loading" data-testid="mermaid-loading">
          <span className="diagram-ring" />
          {t("preview.loading")}
        </div>
      ) : (
        <CodeText text={code} language="mermaid" />
      )}
    </CodeBox>
  )
}

/**
 * The panel receives markdown, not a bare diagram, so the source is put back between mermaid
 * fences.
 */
function OpenInPanel({ code }: { code: string }) {
  const { t } = useTranslation()
  const { openPreview } = usePreviewContext()
  const title = diagramTitle(t("preview.mermaidTitle"), code)
  return (
    <button
      type="button"
      title={t("preview.openInPanelTooltip")}
      aria-label={t("preview.openInPanelTooltip")}
      data-testid="mermaid-open-in-panel"
      onClick={() => openPreview(`\`\`\`mermaid\n${code}\n\`\`\``, "markdown", { title, editable: false })}
    >
      <PanelRightOpen size={14} aria-hidden />
    </button>
  )
}

function diagramTitle(label: string, code: string): string {
  // Blank lines at the start are passed over; a source with nothing else leaves the label alone.
  const line = code
    .split("\n")
    .map((each) => each.trim())
    .find(Boolean)
  if (!line) return label
  // A line of 60 characters is cut to 48, then gets three dots; one of exactly 48 stays whole.
  return `${label}: ${line.length > LONGEST_TITLE ? `${line.slice(0, LONGEST_TITLE)}...` : line}`
}
