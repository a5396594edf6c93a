/*
 * Reads the JSON body of a bridge request and converts its untyped fields. The optional helpers
 * turn what they cannot use into undefined, while requiredTexts refuses the request with 400, so
 * routes need no type checks of their own.
 */
import type { IncomingMessage } from "node:http"
import type { DraftAttachment } from "../provider.ts"
import { BridgeRefusal } from "./bridgeAnswer.ts"

export type BodyFields = Readonly<Record<string, unknown>>

/** Attachments travel inside the JSON. */
const MAX_BODY_SIZE = 40 * 1024 * 1024

export async function parseBody(request: IncomingMessage): Promise<BodyFields> {
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of request as AsyncIterable<Buffer>) {
    // Counted as the chunks arrive, so that an oversized body is cut off before it is held in
    // memory whole.
    size += chunk.length
    if (size > MAX_BODY_SIZE) {
      request.destroy()
      throw new Error("Request body too large")
    }
    chunks.push(chunk)
  }
  // An empty body counts as no fields. Object() turns a JSON null into {} and wraps a bare number,
  // so looking up a field never throws.
  return size === 0 ? {} : Object(JSON.parse(Buffer.concat(chunks).toString("utf8")))
}

export function optionalText(value: unknown): string | undefined {
  // Any falsy value counts as missing: 0 and "" give undefined, while 5 gives "5".
  return value ? String(value) : undefined
}

/** The texts of these fields; the request is refused when one is missing. */
export function requiredTexts<Name extends string>(body: BodyFields, ...names: Name[]): Record<Name, string> {
  const texts = names.map((name) => [name, optionalText(body[name])])
  // The message names all the required fields, even when only one is missing.
  if (texts.some(([, text]) => !text)) throw new BridgeRefusal(400, { error: `${names.join(" et ")} requis` })
  return Object.fromEntries(texts)
}

export function optionalCount(value: unknown): number | undefined {
  // "5" gives 5; "abc" gives NaN, which like 0 becomes undefined.
  return Number(value) || undefined
}

export function optionalFlag(value: unknown): boolean | undefined {
  // Not converted on purpose of meaning: false must stay distinct from undefined, and a text such
  // as "oui" is no flag.
  return typeof value === "boolean" ? value : undefined
}

export function normaliserPiecesJointes(value: unknown): DraftAttachment[] | undefined {
  const attachments = (Array.isArray(value) ? value : []).flatMap(
    (entry: Partial<DraftAttachment> | null) => {
      const { filename, mimeType, base64 } = entry ?? {}
      // An unusable entry is left out without failing the rest.
      if (typeof filename !== "string" || typeof base64 !== "string" || !base64) return []
      return { filename, mimeType: optionalType(mimeType), base64 }
    },
  )
  return attachments.length > 0 ? attachments : undefined
}

function optionalType(mimeType: unknown): string {
  return typeof mimeType === "string" && mimeType ? mimeType : "application/octet-stream"
}
