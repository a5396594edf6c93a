const ADDRESS_LIFE_MS = 10_000

/** Hands a file to the browser, which puts it among its downloads. */
export function downloadBlob(blob: Blob, fileName: string): void {
  const address = URL.createObjectURL(blob)
  const link = document.createElement("a")
  link.href = address
  link.download = fileName
  link.click()
  // The browser reads the address after the click.
  setTimeout(() => URL.revokeObjectURL(address), ADDRESS_LIFE_MS)
}
