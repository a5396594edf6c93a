import { verify, type KeyObject } from "node:crypto"

/** What the feed says of the newest version. */
export interface Release {
  version: string
  /** Name of the package, beside the feed. */
  file: string
  size: number
  /** In hexadecimal. */
  sha512: string
  /** Ed25519, over `signedText`, in Base64. */
  signature: string
}

/** Each kind of machine has its own feed. */
export const feedName = (machine: Pick<NodeJS.Process, "platform" | "arch"> = process) =>
  `${machine.platform}-${machine.arch}`

/** Everything that an installation relies on, so that no part of one release can pass for another's. */
export function signedText({ version, file, size, sha512 }: Omit<Release, "signature">): Buffer {
  return Buffer.from(JSON.stringify([version, file, size, sha512]))
}

/** Throws unless the release is whole, harmless and signed. */
export function readRelease(text: string, publicKey: KeyObject): Release {
  const release = JSON.parse(text) as Release
  const { version, file, size, sha512, signature } = release
  const isWhole =
    // Both become names on this machine or addresses of the feed.
    /^\d+\.\d+\.\d+$/.test(version) &&
    /^[a-z0-9][\w.-]*$/i.test(file) &&
    Number.isSafeInteger(size) &&
    /^[0-9a-f]{128}$/.test(sha512) &&
    typeof signature === "string"
  if (!isWhole) throw new Error("L’annonce de la nouvelle version est illisible.")
  if (!verify(null, signedText(release), publicKey, Buffer.from(signature, "base64")))
    throw new Error(`La signature de la version ${version} n’est pas celle de Orvel.`)
  return release
}
