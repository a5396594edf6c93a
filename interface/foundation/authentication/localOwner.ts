import type { RemoteUser } from "../access/remoteUser.ts"
import { desktopApi } from "../bridge/desktopApi.ts"

const LOCAL_OWNER: RemoteUser = {
  id: "local-owner",
  username: "Utilisateur local",
  email: "",
  approved: true,
  admin: true,
  emailVerified: true,
}

let owner: Promise<RemoteUser> | undefined

/** The user of an installation where nobody signs in, under the name of the computer's account. */
export function localOwner(): Promise<RemoteUser> {
  return (owner ??= askForOwner())
}

async function askForOwner(): Promise<RemoteUser> {
  const account = await desktopApi()
    ?.localUser()
    .catch(() => null)
  return { ...LOCAL_OWNER, username: account?.username || LOCAL_OWNER.username }
}
