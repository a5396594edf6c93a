import { Readable } from "node:stream"
import { pipeline } from "node:stream/promises"
import type { ReadableStream } from "node:stream/web"
import { Busboy } from "@fastify/busboy"
import type { FileStore, StoredFile } from "#backend/storage/fileStore.ts"
import { Refusal } from "./refusal.ts"

/** The fields of a form, its files saved as they arrive. A field sent several times is a list. */
export async function readForm(
  { headers, body }: Request,
  files: FileStore,
): Promise<Record<string, unknown>> {
  const sent: [name: string, value: string | Promise<StoredFile>][] = []
  const arriving: Readable[] = []
  const stopped = new AbortController()
  const parser = new Busboy({
    headers: { "content-type": headers.get("content-type")! },
    limits: { fieldSize: Infinity },
  })
  parser.on("field", (name, value) => sent.push([name, value]))
  parser.on("file", (name, stream, fileName, _encoding, type) => {
    const saved = files.receive(fileName ?? "", type, stream)
    saved.catch(() => stopped.abort())
    // Without a listener, a form that stops short would end the process.
    stream.on("error", () => stopped.abort())
    arriving.push(stream)
    sent.push([name, saved])
  })
  try {
    await pipeline(Readable.fromWeb(body as ReadableStream), parser, { signal: stopped.signal })
  } catch {
    const malformed = new Refusal(422)
    for (const stream of arriving) stream.destroy(malformed)
    const outcomes = await Promise.allSettled(sent.map(([, value]) => value))
    // A full disk, say, is no fault of the form.
    throw outcomes.find((outcome) => outcome.status === "rejected")?.reason ?? malformed
  }
  const fields = Map.groupBy(sent, ([name]) => name)
  return Object.fromEntries(
    await Promise.all(
      Array.from(fields, async ([name, entries]) => {
        const values = await Promise.all(entries.map(([, value]) => value))
        return [name, values.length > 1 ? values : values[0]]
      }),
    ),
  )
}
