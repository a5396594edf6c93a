/*
 * Draws a link to the support chat, or nothing when no chat address is configured. A click goes
 * through `openExternal` instead of the browser's own navigation; if that rejects, an error
 * message gives the phone number.
 */
import { MessageCircle } from "lucide-react"
import { openExternal } from "./openExternal.ts"
import { showError } from "./showError.ts"
import { SUPPORT, supportChatUrl } from "./support.ts"

const TITLE = "Me contacter sur WhatsApp"

/** Absent when the deployment has nobody to write to. */
export function ContactLink({ collapsed, className }: { collapsed: boolean; className?: string }) {
  const address = supportChatUrl()
  if (!address) return null

  const open = () =>
    openExternal(address).catch(() =>
      showError(`La conversation WhatsApp n’a pas pu s’ouvrir. Vous pouvez appeler le ${SUPPORT.phone}.`),
    )

  return (
    <a
      href={address}
      className={className}
      title={collapsed ? undefined : TITLE}
      aria-label={TITLE}
      data-bulle={collapsed ? TITLE : undefined}
      onClick={(event) => {
        // Otherwise the browser would follow `href` as well.
        event.preventDefault()
        void open()
      }}
    >
      <MessageCircle aria-hidden size={18} strokeWidth={1.75} /> {!collapsed && TITLE}
    </a>
  )
}
