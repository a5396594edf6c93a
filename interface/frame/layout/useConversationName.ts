/*
 * Reads a conversation's name over the bridge, by the id in its address.
 */
import { useEffect, useState } from "react"
import { ipcBridge } from "#interface/foundation/bridge/ipcBridge.ts"

const PRODUCT = "Orvel"

/** The name of the conversation at this address, else the product's. */
export function useConversationName(pathname: string | null): string {
  const [read, setRead] = useState<{ pathname: string; name: string }>()
  useEffect(() => {
    const [, id] = /^\/conversation\/([^/]+)/.exec(pathname ?? "") ?? []
    if (!pathname || !id) return
    // Set by the cleanup, so that an answer arriving after the address changed is dropped.
    let left = false
    ipcBridge.conversation.get.invoke({ id }).then(
      (conversation) => left || setRead({ pathname, name: conversation?.name ?? "" }),
      () => {},
    )
    return () => void (left = true)
  }, [pathname])
  // The name counts only for the address it was read for, so a former one does not show while the
  // next loads.
  return (read?.pathname === pathname && read?.name) || PRODUCT
}
