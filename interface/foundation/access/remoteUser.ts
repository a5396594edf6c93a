/*
 * Flattens the identity service's user into the record the screens read, with fallbacks for absent
 * details.
 */
import type { User } from "@supabase/auth-js"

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

export function toRemoteUser(user: User): RemoteUser {
  const { name } = user.user_metadata
  const { role } = user.app_metadata as { role?: unknown }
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
