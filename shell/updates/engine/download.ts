/*
 * Streams a package to disk while counting and hashing it, so that it is never held whole in
 * memory. Each chunk passes through `check`, which restarts the timer of silence, and the totals
 * are compared once the stream has ended. A failure leaves the partial file behind, for the caller
 * to remove.
 */
import { createHash } from "node:crypto"
import { createWriteStream } from "node:fs"
import { pipeline } from "node:stream/promises"
import type { Release } from "./release.ts"

export interface DownloadOptions {
  /** How long the server may send nothing, in milliseconds. */
  patience: number
  onProgress(percentage: number): void
}

/** Fails unless the file that arrived is the one that the release names. */
export async function download(
  address: URL,
  target: string,
  { version, size, sha512 }: Release,
  { patience, onProgress }: DownloadOptions,
): Promise<void> {
  const silence = new AbortController()
  const timer = setTimeout(() => silence.abort(new Error("Server timed out")), patience)
  try {
    const answer = await fetch(address, { signal: silence.signal })
    if (!answer.ok || !answer.body)
      throw new Error(`Le paquet ${version} est introuvable (${answer.status}).`)

    const digest = createHash("sha512")
    let received = 0
    const check = async function* (chunks: AsyncIterable<Uint8Array>) {
      for await (const chunk of chunks) {
        timer.refresh()
        received += chunk.length
        // Stops before the excess is written, so an endless answer can't fill the disk. `received`
        // is then larger than `size`, and the comparison below refuses the package.
        if (received > size) break
        digest.update(chunk)
        onProgress((received / size) * 100)
        yield chunk
      }
    }
    await pipeline(answer.body, check, createWriteStream(target))
    if (received !== size || digest.digest("hex") !== sha512)
      throw new Error(`Le paquet ${version} est arrivé abîmé.`)
  } finally {
    clearTimeout(timer)
  }
}
