import { createHash } from "node:crypto"
import { lstat, open } from "node:fs/promises"

const PIECE = 1024 * 1024

export interface FileContent {
  octets: number
  sha256: string
}

/** What lies on the disk, read piece by piece: the document may be large, and the windows wait on this process. */
export async function relire(chemin: string): Promise<FileContent> {
  const hash = createHash("sha256")
  const piece = Buffer.allocUnsafeSlow(PIECE)
  let octets = 0
  const file = await open(chemin)
  try {
    for (;;) {
      const { bytesRead } = await file.read(piece)
      if (bytesRead === 0) return { octets, sha256: hash.digest("hex") }
      hash.update(piece.subarray(0, bytesRead))
      octets += bytesRead
    }
  } finally {
    await file.close()
  }
}

/** A link has no content of its own: what it leads to may lie anywhere. */
export async function memeContenu(chemin: string, { sha256, octets }: FileContent): Promise<boolean> {
  try {
    const status = await lstat(chemin)
    return status.isFile() && status.size === octets && (await relire(chemin)).sha256 === sha256
  } catch {
    return false
  }
}
