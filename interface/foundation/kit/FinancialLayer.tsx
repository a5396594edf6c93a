import clsx from "clsx"
import { useContext, type ReactNode } from "react"
import { createPortal } from "react-dom"
import { FinancialPageContext } from "./financialPageContext.ts"

/** Draws an overlay at the end of the document, out of any clipping, with the styles of the module screens. */
export function FinancialLayer({ children }: { children: ReactNode }) {
  const onFinancialPage = useContext(FinancialPageContext)
  return createPortal(
    <div className={clsx("ffin ffin-couche", onFinancialPage && "financier-couche")}>{children}</div>,
    document.body,
  )
}
