import clsx from "clsx"
import { lazy, memo, Suspense, useMemo, type ReactNode, type Ref } from "react"
import { CodeSettingsContext, type CodeSettings } from "./code/codeSettings.ts"
import { MarkdownText } from "./MarkdownText.tsx"
import { ShadowView } from "./ShadowView.tsx"

const HtmlText = lazy(() => import("./html/HtmlText.tsx"))

interface MarkdownViewProps extends CodeSettings {
  /** The text; anything else is drawn as it is. */
  children: ReactNode
  className?: string
  /** Draws the HTML that the text holds, once cleaned; otherwise its tags show as they are written. */
  allowHtml?: boolean
  /** How many characters of the text were shown already: those after them fade in. */
  animateAppendFrom?: number
  /** Receives the element that holds the drawn text. */
  onRef?: Ref<HTMLDivElement>
}

/** A markdown text as every screen shows it. */
export const MarkdownView = memo(function MarkdownView({
  children,
  className,
  allowHtml = false,
  animateAppendFrom,
  onRef,
  codeStyle,
  hiddenCodeCopyButton,
}: MarkdownViewProps) {
  const code = useMemo(() => ({ codeStyle, hiddenCodeCopyButton }), [codeStyle, hiddenCodeCopyButton])
  return (
    <div className={clsx("markdown-view", className)}>
      <ShadowView>
        <div className="markdown-shadow-body" ref={onRef}>
          <CodeSettingsContext value={code}>
            {typeof children !== "string" ? (
              children
            ) : allowHtml ? (
              <Suspense fallback={<MarkdownText text={children} />}>
                <HtmlText text={children} />
              </Suspense>
            ) : (
              <MarkdownText text={children} appearFrom={animateAppendFrom} />
            )}
          </CodeSettingsContext>
        </div>
      </ShadowView>
    </div>
  )
})
