import type { FileContent } from "#backend/storage/fileStore.ts"
import { Refusal } from "./refusal.ts"

/** The fields of the body. Pages send JSON under any content type, to spare themselves a preflight. */
export async function readBody(request: Request, maxBytes: number): Promise<unknown> {
  if (Number(request.headers.get("content-length")) > maxBytes) throw new Refusal(413)
  try {
    if (request.headers.get("content-type")?.startsWith("multipart/form-data")) return await readForm(request)
    const text = await request.text()
    return text === "" ? {} : JSON.parse(text)
  } catch {
    throw new Refusal(422)
  }
}

/** A field sent several times arrives as a list. */
async function readForm(request: Request): Promise<Record<string, unknown>> {
  const form = await request.formData()
  const fields: Record<string, unknown> = {}
  for (const name of new Set(form.keys())) {
    const values = await Promise.all(form.getAll(name).map(readField))
    fields[name] = values.length > 1 ? values : values[0]
  }
  return fields
}

async function readField(value: FormDataEntryValue): Promise<string | FileContent> {
  if (typeof value === "string") return value
  return { name: value.name, type: value.type, bytes: new Uint8Array(await value.arrayBuffer()) }
}
