import { corpsBorne } from "./boundedText.ts"
import { getHeader, type GmailPart } from "./gmailApi.ts"
import { texteDuHtml } from "./htmlText.ts"

/** The readable text of a message: its plain text, else its HTML, else that of the first inner part that has one. */
export function extractBody(payload: GmailPart | undefined): string {
  if (!payload) return ""
  if (payload.body?.data) return partText(payload)
  const parts = payload.parts ?? []
  for (const type of ["text/plain", "text/html"]) {
    const part = parts.find(({ mimeType }) => mimeType === type)
    if (part?.body?.data) return partText(part)
  }
  for (const part of parts) {
    const text = extractBody(part)
    if (text) return text
  }
  return ""
}

function partText(part: GmailPart): string {
  const text = decodeBase64Url(part.body?.data ?? "", jeuDeCaracteres(part))
  return corpsBorne(part.mimeType === "text/html" ? texteDuHtml(text) : text)
}

function jeuDeCaracteres(part: GmailPart): string | undefined {
  return /charset\s*=\s*"?([^";\s]+)/i.exec(getHeader(part.headers, "Content-Type"))?.[1]?.toLowerCase()
}

function decodeBase64Url(data: string, charset?: string): string {
  return decoder(charset).decode(Buffer.from(data, "base64url"))
}

function decoder(charset = "utf-8"): TextDecoder {
  try {
    return new TextDecoder(charset)
  } catch {
    // A name that no standard knows.
    return new TextDecoder()
  }
}
