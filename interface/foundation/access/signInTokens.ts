/** The firm named in an access token; nothing before the user has one. */
export function tenantIdFromToken(token: string): string | undefined {
  try {
    const payload = token.split(".")[1]!.replaceAll("-", "+").replaceAll("_", "/")
    const bytes = Uint8Array.from(atob(payload), (character) => character.charCodeAt(0))
    const { app_metadata } = JSON.parse(new TextDecoder().decode(bytes)) as {
      app_metadata?: { tenant_id?: unknown }
    }
    return (typeof app_metadata?.tenant_id === "string" && app_metadata.tenant_id) || undefined
  } catch {
    return undefined
  }
}

/** The token of a link received by e-mail; nothing for a plain code. */
export function tokenFromPastedLink(text: string): string | undefined {
  const link = text.trim()
  if (!/^https?:\/\//i.test(link) || !URL.canParse(link)) return undefined
  const { searchParams, hash } = new URL(link)
  for (const parameters of [searchParams, new URLSearchParams(hash.slice(1))]) {
    const token = parameters.get("token_hash") || parameters.get("token")
    if (token) return token
  }
  return undefined
}
