import { lazy, Suspense } from "react"
import { diffLineBackground } from "./diffLineColours.ts"

const HighlightedCode = lazy(() => import("./HighlightedCode.tsx"))

/** A code in the colours of its language; plain until the first highlighting of the page is there. */
export function CodeText({ text, language }: { text: string; language: string }) {
  if (language === "diff") return <DiffText text={text} />
  const plain = <code>{text}</code>
  return (
    <pre>
      {language === "text" ? (
        plain
      ) : (
        <Suspense fallback={plain}>
          <HighlightedCode text={text} language={language} />
        </Suspense>
      )}
    </pre>
  )
}

function DiffText({ text }: { text: string }) {
  return (
    <pre>
      <code>
        {text.split("\n").map((line, index) => (
          <span key={index} className="code-box-line" style={{ background: diffLineBackground(line) }}>
            {`${line}\n`}
          </span>
        ))}
      </code>
    </pre>
  )
}
