import { useCallback, useMemo, useState } from "react"
import type { LayoutContextValue } from "./LayoutContext.ts"
import { useIsMobile } from "./useViewport.ts"

/** On a small screen the sider is only visited; elsewhere it stays as the user left it. */
export function useSiderState(): LayoutContextValue {
  const isMobile = useIsMobile()
  const [collapsed, setCollapsed] = useState(false)
  const [visited, setVisited] = useState(false)
  if (!isMobile && visited) setVisited(false)

  const setSiderCollapsed = useCallback(
    (next: boolean) => (isMobile ? setVisited(!next) : setCollapsed(next)),
    [isMobile],
  )
  const siderCollapsed = isMobile ? !visited : collapsed
  return useMemo(
    () => ({ isMobile, siderCollapsed, setSiderCollapsed }),
    [isMobile, siderCollapsed, setSiderCollapsed],
  )
}
