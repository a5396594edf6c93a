import { createContext, startTransition, use, useMemo, useState, type ReactNode } from "react"
import { useLocation, useNavigate, useNavigationType } from "react-router"
import { step, visit, type NavigationHistory } from "./navigationHistory.ts"

export interface NavigationHistoryValue {
  canBack: boolean
  canForward: boolean
  back(): void
  forward(): void
}

const NavigationHistoryContext = createContext<NavigationHistoryValue | null>(null)

export function useNavigationHistory(): NavigationHistoryValue | null {
  return use(NavigationHistoryContext)
}

/** Ways back and forward of the window's own, which skip what redirects left in the browser's history. */
export function NavigationHistoryProvider({ children }: { children: ReactNode }) {
  const { pathname, search, hash } = useLocation()
  const navigate = useNavigate()
  const location = pathname + search + hash
  const arrival = useNavigationType()
  const [known, setHistory] = useState<NavigationHistory>({ entries: [location], index: 0 })
  // After a step, the place arrived at is the one the history already stands on.
  const history = visit(known, location, arrival)
  if (history !== known) setHistory(history)

  const value = useMemo(() => {
    const go = (by: -1 | 1) => () => {
      const next = step(history, by)
      if (!next) return
      // At once with the router's own change: the place that is left would else pass for a new one.
      startTransition(() => {
        setHistory(next)
        void navigate(next.entries[next.index]!, { replace: true })
      })
    }
    return {
      canBack: step(history, -1) !== null,
      canForward: step(history, 1) !== null,
      back: go(-1),
      forward: go(1),
    }
  }, [history, navigate])

  return <NavigationHistoryContext value={value}>{children}</NavigationHistoryContext>
}
