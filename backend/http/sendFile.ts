import type { FileContent } from "#backend/storage/fileStore.ts"

/** A file as the answer. Pages read its name from `x-orvel-fichier`; further `x-orvel-*` headers may go with it. */
export function sendFile({ name, type, bytes }: FileContent, headers: Record<string, string> = {}): Response {
  const encoded = encodeURIComponent(name)
  return new Response(bytes, {
    headers: {
      "content-type": type,
      "content-disposition": `attachment; filename*=UTF-8''${encoded.replace(/['()*]/g, percent)}`,
      "x-orvel-fichier": encoded,
      ...headers,
    },
  })
}

function percent(character: string): string {
  return `%${character.charCodeAt(0).toString(16).toUpperCase()}`
}
