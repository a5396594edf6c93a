import { hostedAuthModule } from "../access/hostedAuth.ts"
import { toRemoteUser } from "#common/identity/remoteUser.ts"
import { hasDesktopBridge } from "../bridge/desktopApi.ts"
import { localOwner } from "./localOwner.ts"

export const AUTH_USER_PATH = "/api/auth/user"

/**
 * The page itself says who is signed in: a request for it never leaves by the page's fetch. Only the host of a page that
 * a browser shows knows the account that signed in there.
 */
export function installAuthUserRoute(): void {
  if (hostedAuthModule.isHostedAuthConfigured() && !hasDesktopBridge()) return
  const pageFetch = window.fetch.bind(window)
  window.fetch = (input, init) => (asksForUser(input) ? currentUserAnswer() : pageFetch(input, init))
}

function asksForUser(input: RequestInfo | URL): boolean {
  const address = input instanceof Request ? input.url : String(input)
  if (!URL.canParse(address, window.location.href)) return false
  // From a page opened as a file on Windows, an absolute path keeps the drive.
  return new URL(address, window.location.href).pathname.replace(/^\/[a-z]:/i, "") === AUTH_USER_PATH
}

async function currentUserAnswer(): Promise<Response> {
  if (!hostedAuthModule.isHostedAuthConfigured())
    return Response.json({ success: true, user: await localOwner() })
  const user = await hostedAuthModule.currentUser()
  return user
    ? Response.json({ success: true, user: toRemoteUser(user) })
    : Response.json({ success: false, user: null }, { status: 401 })
}
