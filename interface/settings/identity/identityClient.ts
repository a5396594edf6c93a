/*
 * Reads and saves the signatory's profile and the firm's identity. The four exported calls go
 * through `read` or `save`, and both end in `identityReply`, which answers the body or throws an
 * `IdentityApiError` whose sentence can be shown. A save takes a partial object and sends just the
 * fields in it.
 */
import type { FirmIdentity, SignatoryProfile } from "#common/settings/identity.ts"
import { authFetch } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"
import { identityLabel } from "./identityLabels.ts"

/** Its message is ready to be shown. */
export class IdentityApiError extends Error {
  override readonly name = "IdentityApiError"
}

/** The JSON body of an OK answer; a refusal names the fields to correct, by their labels. */
export async function identityReply<Body>(response: Response): Promise<Body> {
  if (response.ok) return (await response.json()) as Body
  // A refusal without valid JSON counts as an empty object and ends in the sentence with the
  // status.
  const { details, error } = (await response.json().catch(() => ({}))) as {
    details?: { path?: unknown[] }[]
    error?: unknown
  }
  // Only the first step of a path counts: `["siret"]` gives "SIRET". A missing path becomes
  // "undefined", which has no label and is dropped.
  const labels = (Array.isArray(details) ? details : [])
    .map(({ path }) => identityLabel(String(path?.[0])))
    .filter((label) => label !== undefined)
  // The set names a label once, even when several details concern it or two fields share it, as
  // `phone` and `telephone` do.
  if (labels.length > 0) throw new IdentityApiError(`À corriger : ${[...new Set(labels)].join(", ")}.`)
  throw new IdentityApiError(
    typeof error === "string" && error !== "" ? error : `Enregistrement impossible (${response.status}).`,
  )
}

async function read<Body>(path: string): Promise<Body> {
  return identityReply(await authFetch(backendBaseUrl + path))
}

async function save<Body>(path: string, patch: object): Promise<Body> {
  const headers = { "Content-Type": "application/json" }
  return identityReply(
    await authFetch(backendBaseUrl + path, { method: "PUT", headers, body: JSON.stringify(patch) }),
  )
}

export const readProfile = () => read<SignatoryProfile>("/api/moex/profile")
export const saveProfile = (patch: Partial<SignatoryProfile>) =>
  save<SignatoryProfile>("/api/moex/profile", patch)

export const readFirmIdentity = () => read<FirmIdentity>("/api/org/cabinet")
export const saveFirmIdentity = (patch: Partial<FirmIdentity>) =>
  save<FirmIdentity>("/api/org/cabinet", patch)
