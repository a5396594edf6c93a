import type { FileContent, FileStream } from "#backend/storage/fileStore.ts"

/** A file as the answer. Pages read its name from `x-orvel-fichier`; further `x-orvel-*` headers may go with it. */
export function sendFile(file: FileContent | FileStream, headers: Record<string, string> = {}): Response {
  const encoded = encodeURIComponent(file.name)
  return new Response(file.bytes, {
    headers: {
      "content-type": file.type,
      "content-length": String("size" in file ? file.size : file.bytes.length),
      "content-disposition": `attachment; filename*=UTF-8''${encoded.replace(/['()*]/g, percent)}`,
      "x-orvel-fichier": encoded,
      ...headers,
    },
  })
}

function percent(character: string): string {
  return `%${character.charCodeAt(0).toString(16).toUpperCase()}`
}
