import { createHash, type Hash } from "node:crypto"
import { createReadStream } from "node:fs"
import { stat } from "node:fs/promises"

const CHUNK = 1024 * 1024

export interface FileContent {
  octets: number
  sha256: string
}

/** Off the event loop: the document may be large, and the windows wait on this process. */
export async function empreinte(octets: Uint8Array<ArrayBuffer>): Promise<string> {
  return Buffer.from(await crypto.subtle.digest("SHA-256", octets)).toString("hex")
}

/** What lies on the disk. */
export async function relire(chemin: string): Promise<FileContent> {
  const hash: Hash = createHash("sha256")
  let octets = 0
  for await (const chunk of createReadStream(chemin, { highWaterMark: CHUNK }) as AsyncIterable<Buffer>) {
    hash.update(chunk)
    octets += chunk.length
  }
  return { octets, sha256: hash.digest("hex") }
}

export async function memeContenu(chemin: string, { sha256, octets }: FileContent): Promise<boolean> {
  try {
    return (await stat(chemin)).size === octets && (await relire(chemin)).sha256 === sha256
  } catch {
    return false
  }
}
