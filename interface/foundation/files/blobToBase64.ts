/*
 * Reads the whole blob into memory, then encodes its bytes in Base64.
 */
import { encodeBytesBase64 } from "#common/bytes/base64.ts"

export async function blobToBase64(blob: Blob): Promise<string> {
  return encodeBytesBase64(new Uint8Array(await blob.arrayBuffer()))
}
