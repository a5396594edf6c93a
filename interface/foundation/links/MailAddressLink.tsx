/*
 * Shows an email address as a `mailto:` link whose click goes through `openExternal`; a failure is
 * only logged.
 */
import { openExternal } from "./openExternal.ts"

export function MailAddressLink({ email }: { email: string }) {
  const address = `mailto:${email}`
  return (
    <a
      href={address}
      onClick={(event) => {
        event.preventDefault()
        openExternal(address).catch((error) => console.error("Failed to open mail client:", error))
      }}
    >
      {email}
    </a>
  )
}
