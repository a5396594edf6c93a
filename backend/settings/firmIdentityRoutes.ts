/*
 * Reads and changes the identity of a firm and its logo, kept in one record per tenant. Each
 * change passes requireAdministrator before it writes, while the reading routes make no such
 * check. The texts and the logo are saved by separate requests, each giving only its own fields.
 */
import { z } from "zod"
import { FIRM_IDENTITY_FIELDS, type FirmIdentity } from "#common/settings/identity.ts"
import { base64Bytes } from "#backend/http/bodyFields.ts"
import { Refusal } from "#backend/http/refusal.ts"
import { get, put, remove, type Route } from "#backend/http/route.ts"
import { sendFile } from "#backend/http/sendFile.ts"
import type { User } from "#backend/identity/user.ts"
import type { Records } from "#backend/storage/records.ts"
import { emailField, siretField, textField } from "./identityFields.ts"
import { firmIdentities } from "./identityTables.ts"
import { imageTypeOf, LOGO_MAX_BYTES } from "./logo.ts"

export const firmIdentityRoutes: Route[] = [
  get("/api/org/cabinet", { answer: ({ records, user }) => identityOf(records, user) }),

  put("/api/org/cabinet", {
    body: z.object({
      ...Object.fromEntries(FIRM_IDENTITY_FIELDS.map((field) => [field, textField])),
      email: emailField,
      siret: siretField,
    }),
    answer({ records, user, body }) {
      requireAdministrator(user)
      records.save(firmIdentities, user.tenant, body)
      return identityOf(records, user)
    },
  }),

  get("/api/org/cabinet/logo", {
    answer({ records, user, files }) {
      const logo = records.find(firmIdentities, user.tenant)?.logo
      // Covers a firm that saved nothing as well as a logo that was removed, which is stored as
      // null.
      if (!logo) throw new Refusal(404, "Le cabinet n’a pas de logo.")
      return sendFile(files.open(logo))
    },
  }),

  put("/api/org/cabinet/logo", {
    body: z.object({ base64: base64Bytes }),
    answer({ records, user, files, body: { base64: bytes } }) {
      requireAdministrator(user)
      const type = imageTypeOf(bytes)
      if (!type) throw new Refusal(422, "Logo : PNG, JPEG ou WebP uniquement.")
      // Measured on the decoded bytes, not on the longer base64 text: 524,288 bytes still pass,
      // one more does not.
      if (bytes.length > LOGO_MAX_BYTES) throw new Refusal(413, "Logo : 512 Ko au plus.")
      // The file is stored first, because the record keeps what files.save returns.
      records.save(firmIdentities, user.tenant, { logo: files.save({ name: "logo", type, bytes }) })
    },
  }),

  remove("/api/org/cabinet/logo", {
    answer({ records, user }) {
      requireAdministrator(user)
      records.save(firmIdentities, user.tenant, { logo: null })
    },
  }),
]

function identityOf(records: Records, user: User): FirmIdentity {
  const saved = records.find(firmIdentities, user.tenant)
  // Every field is present in the answer, as an empty string when nothing was saved.
  const texts = Object.fromEntries(
    FIRM_IDENTITY_FIELDS.map((field) => [field, saved?.[field] ?? ""]),
  ) as Record<(typeof FIRM_IDENTITY_FIELDS)[number], string>
  // The page learns only whether a logo exists; the stored file itself is served by the logo
  // route.
  return { ...texts, peutModifier: user.isAdministrator, aLogo: !!saved?.logo }
}

/**
 * It refuses by throwing, so it has to run before the first write of a handler.
 */
function requireAdministrator({ isAdministrator }: User): void {
  if (!isAdministrator)
    throw new Refusal(403, "Seul l’administrateur du cabinet peut modifier ces informations.")
}
