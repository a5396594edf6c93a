import { unzipSync, zipSync, type Unzipped } from "fflate"

/** Far above any document of a building site; what announces more is made to fill the memory. */
const MOST_UNPACKED_BYTES = 300 * 1024 * 1024

/** The files of an archive that a stranger may have made: it takes no more memory than it announces. */
export function unpackArchive(bytes: Uint8Array, keeps: (name: string) => boolean = () => true): Unzipped {
  let total = 0
  return unzipSync(bytes, {
    filter({ name, originalSize }) {
      if (!keeps(name)) return false
      total += originalSize
      if (total > MOST_UNPACKED_BYTES) throw new Error("Archive trop volumineuse une fois ouverte")
      return true
    },
  })
}

export function isArchive(bytes: Uint8Array): boolean {
  return bytes[0] === 0x50 && bytes[1] === 0x4b
}

/** The same archive without compression, for libraries that would unpack a stranger's without looking. */
export function tameArchive(bytes: Uint8Array, keeps?: (name: string) => boolean): Uint8Array<ArrayBuffer> {
  return zipSync(unpackArchive(bytes, keeps), { level: 0 })
}
