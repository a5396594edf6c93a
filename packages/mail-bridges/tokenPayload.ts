/**
 * What a signed token says, without checking its signature: for tokens that came straight from the service that signs
 * them, or that this service has just confirmed. Anything that is not such a token says nothing.
 */
export function tokenPayload(token: unknown): Readonly<Record<string, unknown>> {
  const payload = typeof token === "string" ? token.split(".")[1] : undefined
  if (!payload) return {}
  try {
    return Object(JSON.parse(Buffer.from(payload, "base64url").toString("utf8")))
  } catch {
    return {}
  }
}
