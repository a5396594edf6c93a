/** The address that shows a picture: one named by its path on a computer is asked of the host of the page. */
export function mapAssetUrl(address: string): string {
  const escapedPath = /^(?:orvel-asset:\/\/asset\/|file:\/\/)(.*)/.exec(address)?.[1]
  if (escapedPath === undefined) return address
  try {
    const path = decodeURIComponent(escapedPath).replace(/^\/(?=[a-z]:)/i, "")
    return `/api/ext-asset?path=${encodeURIComponent(path)}`
  } catch {
    // Not an address that names a file: the picture is missing, the screen stands.
    return address
  }
}
