import { LOCAL_USER, type RemoteUser } from "#common/identity/remoteUser.ts"
import { desktopApi } from "../bridge/desktopApi.ts"

let owner: Promise<RemoteUser> | undefined

/** The user of an installation where nobody signs in, under the name of the computer's account. */
export function localOwner(): Promise<RemoteUser> {
  return (owner ??= askForOwner())
}

async function askForOwner(): Promise<RemoteUser> {
  const account = await desktopApi()
    ?.localUser()
    .catch(() => null)
  return { ...LOCAL_USER, username: account?.username || LOCAL_USER.username }
}
