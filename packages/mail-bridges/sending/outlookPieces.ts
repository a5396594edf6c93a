/*
 * Adds one file to an existing Outlook draft through Graph. The decoded size picks the path: small
 * files travel as base64 inside a single JSON request, larger ones are decoded and written piece
 * by piece to an address that Graph hands out. Chunks go strictly one after the other, and the
 * first failure ends the upload with an error that names the file.
 */
import { ProviderError } from "../provider.ts"
import { graphPath, immutable } from "../reading/graphApi.ts"
import { isUnder, type ProviderApi, StreamedBody, withinLimit } from "../reading/providerApi.ts"
import type { SentPiece } from "./sendRequest.ts"

const PIECE_OUTLOOK_MAX_OCTETS = 3 * 1024 * 1024
/**
 * A multiple of 320 KiB, as Graph upload sessions require for every chunk but the last: 3,276,800
 * octets.
 */
const MORCEAU_OUTLOOK_OCTETS = 10 * 320 * 1024
const DELAI_MORCEAU_MS = 120_000

export async function attachPiece(graph: ProviderApi, brouillon: string, piece: SentPiece): Promise<void> {
  const { nom, mime, base64 } = piece
  // Measures the decoded size without decoding, so only large files pay for a buffer; exactly 3
  // MiB still goes inline.
  if (Buffer.byteLength(base64, "base64") > PIECE_OUTLOOK_MAX_OCTETS) {
    return televerserPieceOutlook(graph, brouillon, { nom, mime, bytes: Buffer.from(base64, "base64") })
  }
  await graph.ask(
    "pièce",
    immutable({
      method: "POST",
      path: graphPath`/me/messages/${brouillon}/attachments`,
      body: fileAttachment(nom, mime, base64),
    }),
  )
}

export function fileAttachment(name: string, contentType: string, contentBytes: string) {
  return { "@odata.type": "#microsoft.graph.fileAttachment", name, contentType, contentBytes }
}

async function televerserPieceOutlook(
  graph: ProviderApi,
  brouillon: string,
  { nom, mime, bytes }: { nom: string; mime: string; bytes: Buffer },
): Promise<void> {
  const { uploadUrl } = await graph.ask<{ uploadUrl?: unknown }>(
    "session de pièce",
    immutable({
      method: "POST",
      path: graphPath`/me/messages/${brouillon}/attachments/createUploadSession`,
      body: { AttachmentItem: { attachmentType: "file", name: nom, size: bytes.length, contentType: mime } },
    }),
  )
  // Encrypted, or on this very machine where the provider itself was set there.
  const isSafe = (address: string) =>
    address.startsWith("https://") || isUnder(graph.environment.hosts.graph, address)
  // The address comes from the answer and will receive the file's content, so its type and
  // destination are checked before the first octet leaves.
  if (typeof uploadUrl !== "string" || !isSafe(uploadUrl)) {
    throw new Error(`Outlook : pas d’adresse de téléversement pour « ${nom} »`)
  }
  for (let start = 0; start < bytes.length; start += MORCEAU_OUTLOOK_OCTETS) {
    // Only a missing answer is rewrapped here; a refusal is thrown below, outside this catch, and
    // so keeps its status as a ProviderError.
    const status = await uploadChunk(graph, uploadUrl, bytes, start).catch((error: unknown) => {
      const kind = (error instanceof Error && error.name) || "erreur"
      throw new Error(`Outlook : la pièce « ${nom} » n’a pas pu être déposée (${kind})`, { cause: error })
    })
    // With 7,000,000 octets the chunks start at 0, 3,276,800 and 6,553,600; only the third reaches
    // the end, so it may answer 201 where the others answer 202.
    const isLast = start + MORCEAU_OUTLOOK_OCTETS >= bytes.length
    if (status !== 200 && status !== (isLast ? 201 : 202)) {
      throw new ProviderError(status, `Outlook : la pièce « ${nom} » a été refusée au dépôt (${status})`)
    }
  }
}

/** The address itself gives the right to write: the mailbox's token stays out of it. */
function uploadChunk(
  { environment: { fetch, clock } }: ProviderApi,
  uploadUrl: string,
  bytes: Buffer,
  start: number,
): Promise<number> {
  // A view on the same memory, not a copy; the final chunk is simply shorter.
  const chunk = bytes.subarray(start, start + MORCEAU_OUTLOOK_OCTETS)
  const content = new StreamedBody("application/octet-stream", [chunk]).request()
  const late = () => new DOMException("Pas de réponse au dépôt d’une pièce", "TimeoutError")
  return withinLimit(clock, DELAI_MORCEAU_MS, late, async (signal) => {
    const answer = await fetch(uploadUrl, {
      method: "PUT",
      ...content,
      headers: {
        ...content.headers,
        "Content-Range": `bytes ${start}-${start + chunk.length - 1}/${bytes.length}`,
      },
      signal,
    })
    // Reading the body inside the callback keeps it under the same time limit as the request.
    await answer.arrayBuffer()
    return answer.status
  })
}
