/*
 * Chooses how a piece of code is drawn: as a diagram, as inline code, as a formula, or as a framed
 * block that folds beyond three lines. `CodeBlockView` settles the kind and formats the text, then
 * hands the split lines to `CodeBlock`. The open or closed choice lives both in the component and
 * in the store of `codeBlockStates`, so that a block mounted again starts as the user left it.
 */
import { ChevronDown, ChevronUp } from "lucide-react"
import { useEffect, useRef, useState, type ComponentProps, type CSSProperties } from "react"
import { flushSync } from "react-dom"
import { useTranslation } from "react-i18next"
import { MermaidBlock } from "../diagrams/MermaidBlock.tsx"
import { FormulaView } from "../formulas/FormulaView.tsx"
import { isFormula } from "../formulas/isFormula.ts"
import { CodeBox } from "./CodeBox.tsx"
import {
  codeBlockStateKey,
  isCodeBlockExpanded,
  keepCodeBlockState,
  moveCodeBlockState,
} from "./codeBlockStates.ts"
import { CodeText } from "./CodeText.tsx"
import { formatCodeText } from "./formatCodeText.ts"
import { PressButton } from "./PressButton.tsx"

const COLLAPSED_LINES = 3

interface CodeBlockViewProps extends Omit<ComponentProps<"code">, "children"> {
  children: string
  codeStyle?: CSSProperties
  hiddenCodeCopyButton?: boolean
}

/** Any code of a text: a word of a line, or a block with its controls; formulas and diagrams are drawn. */
export function CodeBlockView({
  className,
  children,
  codeStyle,
  hiddenCodeCopyButton,
  ...attributes
}: CodeBlockViewProps) {
  // Without a `language-` class the code counts as "text", which `CodeText` leaves uncoloured.
  const language = /(?:^|\s)language-(\S+)/.exec(className ?? "")?.[1] ?? "text"
  const text = formatCodeText(children)
  if (language === "mermaid") return <MermaidBlock code={text} style={codeStyle} />
  // Asked of the raw children, not of `text`: formatting drops the last line break, so a block of
  // one line would pass for inline code, and it may add breaks to inline JSON.
  if (!children.includes("\n"))
    return (
      <code className={className} {...attributes}>
        {children}
      </code>
    )
  const lines = text.split("\n")
  // Up to three lines the key is undefined and a growing block keeps its component. The fourth
  // line sets the key, which mounts the block anew and reads its choice from the store; later
  // lines leave the key as it is.
  const block = (
    <CodeBlock
      // Once it can be opened, a block that begins otherwise is another one.
      key={lines.length > COLLAPSED_LINES ? lines.slice(0, COLLAPSED_LINES).join("\n") : undefined}
      {...{ language, text, lines, codeStyle, hiddenCodeCopyButton }}
    />
  )
  return isFormula(language, text) ? <FormulaView text={text} isDisplay otherwise={block} /> : block
}

interface CodeBlockProps {
  language: string
  text: string
  lines: readonly string[]
  codeStyle?: CSSProperties
  hiddenCodeCopyButton?: boolean
}

function CodeBlock({ language, text, lines, codeStyle, hiddenCodeCopyButton }: CodeBlockProps) {
  const { t } = useTranslation()
  const box = useRef<HTMLDivElement>(null)
  const stateKey = codeBlockStateKey(language, lines)
  const [isExpanded, setExpanded] = useState(() => isCodeBlockExpanded(stateKey))
  const keptAs = useRef(stateKey)
  // The state key holds the number of lines, so a fifth line turns "ts:4:…" into "ts:5:…". The
  // choice moves along; otherwise a later mount would look under the new key and find the block
  // closed.
  useEffect(() => {
    if (keptAs.current !== stateKey) moveCodeBlockState(keptAs.current, stateKey)
    keptAs.current = stateKey
  }, [stateKey])

  const isLong = lines.length > COLLAPSED_LINES
  const isCollapsed = isLong && !isExpanded
  const toggle = () => {
    keepCodeBlockState(stateKey, !isExpanded)
    // The new height must be in the page before the scroll below measures the box, hence the
    // synchronous render.
    flushSync(() => setExpanded(!isExpanded))
    // Closed from its foot, a long block would leave the reader far below it.
    if (isExpanded) box.current?.scrollIntoView({ block: "nearest" })
  }
  const collapseTitle = t("common.collapse")
  return (
    <CodeBox
      language={language}
      copied={text}
      style={codeStyle}
      hidesCopy={hiddenCodeCopyButton}
      right={
        isLong &&
        isExpanded && (
          <PressButton title={collapseTitle} aria-label={collapseTitle} onPress={toggle}>
            <ChevronUp size={16} aria-hidden />
          </PressButton>
        )
      }
      ref={box}
    >
      <CodeText text={isCollapsed ? lines.slice(0, COLLAPSED_LINES).join("\n") : text} language={language} />
      {isCollapsed && (
        <PressButton className="code-box-foot" onPress={toggle}>
          {t("common.viewMoreLines", { count: lines.length - COLLAPSED_LINES })}
          <ChevronDown size={14} aria-hidden />
        </PressButton>
      )}
      {isLong && isExpanded && (
        <PressButton
          className="code-box-foot open"
          title={collapseTitle}
          aria-label={collapseTitle}
          onPress={toggle}
        >
          <ChevronUp size={16} aria-hidden />
        </PressButton>
      )}
    </CodeBox>
  )
}
