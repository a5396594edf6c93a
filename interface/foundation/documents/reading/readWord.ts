import mammoth from "mammoth"
import { tameArchive } from "./unpackArchive.ts"

const SHOWN_IMAGES = /^image\/(?:png|jpe?g|gif|webp|bmp|svg\+xml)$/

/** A Word document as HTML that nobody has cleaned yet. */
export async function readWord(bytes: Uint8Array): Promise<string> {
  const tame = tameArchive(bytes)
  const { value } = await mammoth.convertToHtml(
    // The library takes the first in a browser, the second in Node.
    { arrayBuffer: tame.buffer, buffer: tame as Buffer },
    {
      styleMap: [
        "p[style-name='Title'] => h1.titre:fresh",
        "p[style-name='Subtitle'] => p.sous-titre:fresh",
        "u => u",
      ],
      convertImage: mammoth.images.imgElement(async (image) => ({
        src: SHOWN_IMAGES.test(image.contentType)
          ? `data:${image.contentType};base64,${await image.readAsBase64String()}`
          : "",
      })),
    },
  )
  return value
}
