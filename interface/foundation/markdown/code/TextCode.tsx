import { useContext } from "react"
import { CodeBlockView } from "./CodeBlockView.tsx"
import { CodeSettingsContext } from "./codeSettings.ts"

/** A code with the settings of the text that it stands in. */
export function TextCode({ className, children }: { className?: string; children: string }) {
  return (
    <CodeBlockView className={className} {...useContext(CodeSettingsContext)}>
      {children}
    </CodeBlockView>
  )
}
