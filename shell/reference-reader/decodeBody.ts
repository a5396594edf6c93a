import { promisify } from "node:util"
import { brotliDecompress, gunzip, inflate } from "node:zlib"

const DECODERS = {
  gzip: promisify(gunzip),
  deflate: promisify(inflate),
  br: promisify(brotliDecompress),
}

/** Some servers compress what they were asked to send as it is. A body that unpacks beyond `longest` fails. */
export async function decodeBody(
  body: Buffer,
  encoding: string | undefined,
  longest: number,
): Promise<Buffer> {
  const decode = Object.hasOwn(DECODERS, encoding ?? "") && DECODERS[encoding as keyof typeof DECODERS]
  return decode && body.length > 0 ? await decode(body, { maxOutputLength: longest }) : body
}
