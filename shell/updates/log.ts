/**
 * Writes the updater's messages to the console under one common prefix.
 */
const PREFIX = "[orvel-updater]"

export function log(text: string): void {
  console.log(PREFIX, text)
}

export function logError(text: string): void {
  console.error(PREFIX, text)
}
