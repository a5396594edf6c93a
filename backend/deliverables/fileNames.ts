const MAX_LENGTH = 120
const RESERVED = /^(con|prn|aux|nul|com[1-9]|lpt[1-9])$/i

/** A file name that every system takes, from a title that may hold anything. */
export function fileNameFrom(title: string, extension: string): string {
  const name = title
    .replace(new RegExp(`\\.${extension}$`, "i"), "")
    // oxlint-disable-next-line no-control-regex -- a file name holds none
    .replace(/[<>:"/\\|?*\u0000-\u001f]+/g, " ")
    .replace(/\s+/g, " ")
    .trim()
    .slice(0, MAX_LENGTH)
    .replace(/[. ]+$/, "")
  const isRefused = name === "" || RESERVED.test(name.split(".")[0]!)
  return `${isRefused ? `Document ${name}`.trim() : name}.${extension}`
}
