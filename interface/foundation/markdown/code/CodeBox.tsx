import { Copy } from "lucide-react"
import type { CSSProperties, ReactNode, Ref } from "react"
import { useTranslation } from "react-i18next"
import "../styles/codeBox.css"
import { useCopy } from "./useCopy.tsx"

interface CodeBoxProps {
  language: string
  /** What the copy control copies. */
  copied: string
  style?: CSSProperties
  /** Beside the name of the language, and beside the copy control. */
  left?: ReactNode
  right?: ReactNode
  hidesCopy?: boolean
  copyTestId?: string
  ref?: Ref<HTMLDivElement>
  children: ReactNode
}

/** The frame of a code or a diagram, with its small header. */
export function CodeBox({
  language,
  copied,
  style,
  left,
  right,
  hidesCopy,
  copyTestId,
  ref,
  children,
}: CodeBoxProps) {
  const { t } = useTranslation()
  const { copy, notice } = useCopy()
  return (
    <div className="code-box" style={style} ref={ref}>
      <div className="code-box-header">
        <span className="code-box-language">{`<${language.toLowerCase()}>`}</span>
        {left}
        <span className="code-box-controls">
          {right}
          {!hidesCopy && (
            <button
              type="button"
              title={t("common.copy")}
              aria-label={t("common.copy")}
              data-testid={copyTestId}
              onClick={() => copy(copied)}
            >
              <Copy size={14} aria-hidden />
            </button>
          )}
        </span>
      </div>
      {children}
      {notice}
    </div>
  )
}
