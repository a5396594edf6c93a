const SLICE = 32_768

/** Slice by slice: a function takes only so many arguments. */
export function encodeBytesBase64(bytes: Uint8Array): string {
  let text = ""
  for (let start = 0; start < bytes.length; start += SLICE)
    text += String.fromCharCode(...bytes.subarray(start, start + SLICE))
  return btoa(text)
}

/** Throws on a text that is not Base64. */
export function decodeBase64(text: string): Uint8Array<ArrayBuffer> {
  return Uint8Array.from(atob(text), (character) => character.charCodeAt(0))
}
