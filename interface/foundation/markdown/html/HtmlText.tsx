import { toJsxRuntime, type Components } from "hast-util-to-jsx-runtime"
import { useMemo } from "react"
import { Fragment, jsx, jsxs } from "react/jsx-runtime"
import { TextCode } from "../code/TextCode.tsx"
import { FormulaView } from "../formulas/FormulaView.tsx"
import { MarkdownImage } from "../images/MarkdownImage.tsx"
import { MarkdownLink } from "../links/MarkdownLink.tsx"
import { readHtml } from "./readHtml.ts"

const components: Partial<Components> = {
  a: ({ href = "", title, children }) => (
    <MarkdownLink address={href} title={title}>
      {children}
    </MarkdownLink>
  ),
  img: ({ src, alt = "" }) => <MarkdownImage src={String(src)} alt={alt} />,
  input: ({ type, checked }) =>
    type === "checkbox" ? <input type={type} checked={checked} disabled /> : null,
  // A block of code brings its own.
  pre: Fragment,
  code: ({ className, children }) => {
    if (typeof children !== "string") return <code>{children}</code>
    if (className === "math-inline") return <FormulaView text={children} />
    return <TextCode className={className}>{children}</TextCode>
  },
  table: ({ children }) => (
    <div className="table">
      <table>{children}</table>
    </div>
  ),
}

/** A text drawn whole, since its HTML may stand around several blocks; in a file of its own, with what cleans it. */
export default function HtmlText({ text }: { text: string }) {
  const tree = useMemo(() => readHtml(text), [text])
  return toJsxRuntime(tree, { Fragment, jsx, jsxs, components })
}
