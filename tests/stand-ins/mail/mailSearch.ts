/*
 * Turns a query string into a predicate over mails. The query is split into terms once, and each
 * later call tests one mail against them. A mail passes when every term holds, or fails to hold if
 * a minus stands before it; text is compared in lower case.
 */
import type { MailContent } from "./mailContent.ts"

export interface SearchableMail extends MailContent {
  date: Date
  /** Names that `in:` knows. */
  places: readonly string[]
}

const DAY = 24 * 60 * 60 * 1_000

/** A search as both providers take it: words, and terms such as `from:`, `in:` or `newer_than:30d`. */
export function mailSearch(query: string, now: number): (mail: SearchableMail) => boolean {
  // For example, `-from:ann "two words"` gives an unwanted `from` term with the value `ann`, then
  // a wanted term without a name, with the value `two words`.
  const terms = [...query.matchAll(/(-?)(?:(\w+)(?::|>=))?(?:"([^"]*)"|([^\s"]+))/g)].map(
    ([, excluded, name = "", phrase, word = ""]) => ({
      wanted: !excluded,
      name: name.toLowerCase(),
      value: (phrase ?? word).toLowerCase(),
    }),
  )
  return (mail) => terms.every(({ wanted, name, value }) => termHolds(mail, name, value, now) === wanted)
}

function termHolds(mail: SearchableMail, name: string, value: string, now: number): boolean {
  const has = (text = "") => text.toLowerCase().includes(value)
  switch (name) {
    case "":
      return [mail.from, mail.to, mail.subject, mail.text, mail.html].some(has)
    case "from":
    case "to":
    case "subject":
      return has(mail[name])
    case "in":
      return mail.places.includes(value)
    case "has":
      return value === "attachment" && Boolean(mail.attachments?.length)
    case "filename":
      return Boolean(mail.attachments?.some((piece) => has(piece.name)))
    case "newer_than":
      // `parseInt` stops at the first letter, so `30d` counts back thirty times 24 hours from
      // `now`.
      return mail.date.getTime() >= now - Number.parseInt(value, 10) * DAY
    case "after":
    case "received":
      return mail.date.getTime() >= Date.parse(value)
    case "rfc822msgid":
      return mail.messageId?.toLowerCase() === value
    default:
      throw new Error(`The stand-in knows no search term « ${name}: »`)
  }
}
