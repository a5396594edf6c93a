/** The signed-in user, as every screen reads it. */
export interface RemoteUser {
  id: string
  username: string
  email: string
  approved: boolean
  admin: boolean
  superadmin?: boolean
  emailVerified: boolean
}

/** What the identity service knows of a user, as far as we read it. */
export interface IdentityRecord {
  id: string
  email?: string
  email_confirmed_at?: string
  user_metadata: Record<string, unknown>
  app_metadata: Record<string, unknown>
}

export function toRemoteUser(user: IdentityRecord): RemoteUser {
  const { name } = user.user_metadata
  const { role } = user.app_metadata
  return {
    id: user.id,
    username: (typeof name === "string" && name) || user.email || user.id,
    email: user.email ?? "",
    approved: true,
    admin: role === "admin" || role === "superadmin",
    superadmin: role === "superadmin",
    emailVerified: Boolean(user.email_confirmed_at),
  }
}

/** The user of an installation where nobody signs in. */
export const LOCAL_USER: RemoteUser = {
  id: "local-owner",
  username: "Utilisateur local",
  email: "",
  approved: true,
  admin: true,
  emailVerified: true,
}
