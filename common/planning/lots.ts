/** What two ways of writing a lot's number have in common: "03" and "3" are the same lot. */
export function lotKey(number: string): string {
  return number.trim().toLowerCase().replace(/^0+/, "")
}
