/*
 * Translates the labels of a Gmail message into the place and state that the rest of the reading
 * code works with. Place and archive state are derived separately, because a filed message has a
 * place but no archive state.
 */
import type { MailElement, MailLocation } from "./mailElement.ts"

type Labels = readonly string[]

const USER_LABEL = "Label_"

export const isTrashed = (labels: Labels) => labels.includes("TRASH") || labels.includes("SPAM")
const isFiled = (labels: Labels) => labels.some((label) => label.startsWith(USER_LABEL))

/**
 * The order decides when labels overlap: a message with both `TRASH` and `INBOX` is in
 * `CORBEILLE`, and one sent to oneself, with `INBOX` and `SENT`, is in `RECEPTION`.
 */
export function emplacementSelonLibelles(labels: Labels): MailLocation {
  if (isTrashed(labels)) return "CORBEILLE"
  if (labels.includes("INBOX")) return "RECEPTION"
  if (labels.includes("SENT")) return "ENVOYES"
  return isFiled(labels) ? "RANGE" : "ARCHIVE"
}

/** Undefined for a message that the user filed: neither archived nor in the inbox. */
export function archiveSelonLibelles(labels: Labels): boolean | undefined {
  if (labels.includes("INBOX") || labels.includes("SENT")) return false
  return isFiled(labels) ? undefined : true
}

/**
 * Leaves `archive` out when it is undefined, so that `Label_7` alone gives `RANGE` with no archive
 * claim.
 */
export function etatDesLibelles(labels: Labels): Partial<MailElement> {
  const archive = archiveSelonLibelles(labels)
  return {
    lu: !labels.includes("UNREAD"),
    ...(archive !== undefined && { archive }),
    corbeille: isTrashed(labels),
    emplacement: emplacementSelonLibelles(labels),
  }
}
