/** Up to `length` random characters among digits and small letters: enough to tell records apart, not a secret. */
export function randomBase36(length: number): string {
  return Math.random()
    .toString(36)
    .slice(2, 2 + length)
}

/** An identifier of `length` hexadecimal digits; from 36 on, a UUID. */
export function randomHexId(length = 8): string {
  // Only secure pages have randomUUID; getRandomValues is everywhere.
  if (length >= 36 && "randomUUID" in crypto) return crypto.randomUUID()
  const bytes = crypto.getRandomValues(new Uint8Array(Math.ceil(length / 2)))
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0"))
    .join("")
    .slice(0, length)
}
