/** Up to `length` random characters among digits and small letters: enough to tell records apart, not a secret. */
export function randomBase36(length: number): string {
  return Math.random()
    .toString(36)
    .slice(2, 2 + length)
}
