import { createContext } from "react"

/**
 * True for all that the financial page holds: its tables show the open row in a panel beside them, its overlays stand
 * against the right edge.
 */
export const FinancialPageContext = createContext(false)
