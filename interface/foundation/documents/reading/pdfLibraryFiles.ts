const addresses = import.meta.glob<string>(
  [
    "../../../../node_modules/pdfjs-dist/cmaps/*.bcmap",
    "../../../../node_modules/pdfjs-dist/standard_fonts/*.{pfb,ttf}",
    "../../../../node_modules/pdfjs-dist/wasm/{jbig2,openjpeg}.wasm",
  ],
  { query: "?url&no-inline", import: "default", eager: true },
)

const addressByName = new Map(
  Object.entries(addresses).map(([path, address]) => [path.slice(path.lastIndexOf("/") + 1), address]),
)

/**
 * The fonts, alphabets and image decoders that some documents need, read when the first of them asks. The library makes
 * one of these for each document.
 */
export class PdfLibraryFiles {
  async fetch({ filename }: { filename: string }): Promise<Uint8Array> {
    const address = addressByName.get(filename)
    if (!address) throw new Error(`${filename} is missing`)
    const response = await fetch(address)
    return new Uint8Array(await response.arrayBuffer())
  }
}
