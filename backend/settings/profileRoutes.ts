/*
 * Reads and saves the signatory profile of the current user, under that user's id. Both routes
 * answer through profileOf, which completes what was never saved.
 */
import { z } from "zod"
import { POSTURES } from "#common/projects/project.ts"
import type { SignatoryProfile } from "#common/settings/identity.ts"
import { get, put, type Route } from "#backend/http/route.ts"
import type { User } from "#backend/identity/user.ts"
import type { Records } from "#backend/storage/records.ts"
import { emailField, textField } from "./identityFields.ts"
import { profiles } from "./identityTables.ts"

export const profileRoutes: Route[] = [
  get("/api/moex/profile", { answer: ({ records, user }) => profileOf(records, user) }),

  put("/api/moex/profile", {
    body: z.object({
      name: textField,
      fonction: textField,
      emailPro: emailField,
      phone: textField,
      formulePolitesse: textField,
      posture: z.enum(["", ...POSTURES]).optional(),
    }),
    answer({ records, user, body }) {
      records.save(profiles, user.id, body)
      // Read again after saving, so that the answer also holds the fields that this request left
      // out.
      return profileOf(records, user)
    },
  }),
]

function profileOf(records: Records, user: User): SignatoryProfile {
  // The name of the account stands in only until a name is saved: an emptied one is stored as an
  // empty string, which ?? keeps. The email comes from the account and cannot be changed here.
  const saved = records.find(profiles, user.id)
  return {
    name: saved?.name ?? user.name,
    fonction: saved?.fonction ?? "",
    emailPro: saved?.emailPro ?? "",
    phone: saved?.phone ?? "",
    formulePolitesse: saved?.formulePolitesse ?? "",
    posture: saved?.posture ?? "",
    email: user.email,
  }
}
