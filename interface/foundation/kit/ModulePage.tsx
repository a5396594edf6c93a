import type { ReactNode } from "react"
import { financialKitStyles } from "./styles.ts"

interface ModulePageProps {
  /** The class of this screen, such as `financier-page`. */
  name: string
  /** The screen's own sheet, after the kit's. */
  styles?: string
  children: ReactNode
}

/** The root of a module screen. */
export function ModulePage({ name, styles = "", children }: ModulePageProps) {
  return (
    <div className={`ffin ${name}`}>
      <style>{financialKitStyles + styles}</style>
      {children}
    </div>
  )
}
