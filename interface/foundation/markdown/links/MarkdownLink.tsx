/*
 * Draws a link whose press is handled here instead of by the browser: `safeAddress` filters the
 * address, then `routeMarkdownLink` opens it inside or outside the application.
 */
import type { MouseEvent, ReactNode } from "react"
import { openExternal } from "../../links/openExternal.ts"
import { routeMarkdownLink } from "./routeMarkdownLink.ts"
import { safeAddress } from "./safeAddress.ts"

interface MarkdownLinkProps {
  address: string
  title?: string | null
  children: ReactNode
}

export function MarkdownLink({ address, title, children }: MarkdownLinkProps) {
  const href = safeAddress(address)
  const follow = (event: MouseEvent<HTMLAnchorElement>) => {
    event.preventDefault()
    event.stopPropagation()
    // The last argument is the address as the browser resolves it; without an `href` it is empty
    // and nothing opens.
    routeMarkdownLink(href, openExternal, event.currentTarget.href)
  }
  return (
    <a href={href} title={title ?? undefined} target="_blank" rel="noreferrer" onClick={follow}>
      {children}
    </a>
  )
}
