/*
 * Draws an image by how its address begins: embedded data, web address or local path.
 */
import { LocalImageView } from "./LocalImageView.tsx"
import { RemoteImage } from "./RemoteImage.tsx"

export function MarkdownImage({ src, alt }: { src: string; alt: string }) {
  if (/^data:image\//i.test(src)) return <img src={src} alt={alt} />
  if (/^https?:\/\//i.test(src)) return <RemoteImage src={src} alt={alt} />
  return <LocalImageView src={decoded(src.replace(/^file:\/\//i, ""))} alt={alt} />
}

function decoded(address: string): string {
  // `50%.png` is no valid encoding and throws; it stays as written.
  try {
    return decodeURIComponent(address)
  } catch {
    return address
  }
}
