import { unzipSync, zipSync, type UnzipFileInfo, type Unzipped } from "fflate"

/** Far above any document of a building site; what announces more is made to fill the memory. */
const MOST_UNPACKED_BYTES = 200 * 1024 * 1024

/** The files of an archive that a stranger may have made: it takes no more memory than it announces. */
export function unpackArchive(bytes: Uint8Array, keeps: (name: string) => boolean = () => true): Unzipped {
  let announced = 0
  const filter = ({ name }: UnzipFileInfo) => keeps(name)
  unzipSync(bytes, {
    filter(file) {
      if (filter(file)) announced += file.originalSize
      return false
    },
  })
  if (announced > MOST_UNPACKED_BYTES) throw new Error("Archive trop volumineuse une fois ouverte")
  return unzipSync(bytes, { filter })
}

export function isArchive(bytes: Uint8Array): boolean {
  return bytes[0] === 0x50 && bytes[1] === 0x4b
}

/** The same archive without compression, for libraries that would unpack a stranger's without looking. */
export function tameArchive(bytes: Uint8Array, keeps?: (name: string) => boolean): Uint8Array<ArrayBuffer> {
  return zipSync(unpackArchive(bytes, keeps), { level: 0 })
}
