import { useEffect, useEffectEvent, useRef } from "react"

export interface DeepLinkOptions {
  /** False switches the links off. */
  actif?: boolean
  /** The project whose data the page has loaded. */
  chargee: string | null | undefined
  choisirOperation(id: string): void
  /** Acts on the rest of the link, once its project is there. */
  suite(params: URLSearchParams): void
}

/**
 * Follows links to a place of a module page. It hears the window's own address only: the router also tells of each
 * change of tab, and acting on the link again would take the user back to where it led.
 */
export function useLienProfond({ actif = true, chargee, choisirOperation, suite }: DeepLinkOptions): void {
  const pending = useRef<URLSearchParams>(undefined)

  const follow = useEffectEvent(() => {
    const params = new URLSearchParams(window.location.hash.split("?").slice(1).join("?"))
    const id = params.get("operation")
    if (!id) return
    if (chargee === id) return suite(params)
    pending.current = params
    choisirOperation(id)
  })
  useEffect(() => {
    if (!actif) return
    follow()
    window.addEventListener("hashchange", follow)
    return () => window.removeEventListener("hashchange", follow)
  }, [actif])

  const goOn = useEffectEvent(() => {
    const params = pending.current
    if (!params || params.get("operation") !== chargee) return
    pending.current = undefined
    suite(params)
  })
  useEffect(() => goOn(), [chargee])
}
