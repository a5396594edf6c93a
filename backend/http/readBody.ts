import type { FileStore } from "#backend/storage/fileStore.ts"
import { Refusal } from "./refusal.ts"

/** The fields of the body. Pages send JSON under any content type, to spare themselves a preflight. */
export async function readBody(request: Request, maxBytes: number, files: FileStore): Promise<unknown> {
  if (Number(request.headers.get("content-length")) > maxBytes) throw new Refusal(413)
  if (request.headers.get("content-type")?.startsWith("multipart/form-data")) {
    const { readForm } = await import("./readForm.ts")
    return readForm(request, files)
  }
  const text = await request.text()
  try {
    return text === "" ? {} : JSON.parse(text)
  } catch {
    throw new Refusal(422)
  }
}
