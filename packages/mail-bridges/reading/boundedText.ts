const MAX_BODY_CHARS = 10_000
export const MAX_THREAD_MESSAGES = 20

const frenchNumber = new Intl.NumberFormat("fr-FR")

/** The text as the backend receives it; what was cut off stays in the mailbox, and the text says so. */
export function corpsBorne(text: string): string {
  if (text.length <= MAX_BODY_CHARS) return text
  const [shown, total] = [MAX_BODY_CHARS, text.length].map((count) => frenchNumber.format(count))
  return `${text.slice(0, MAX_BODY_CHARS)}\n\n[Message coupé ici par Orvel : ${shown} caractères affichés sur ${total}. Le message entier est dans votre messagerie.]`
}

/** What stands in place of the first messages of a long thread. */
export function mentionFilCoupe(omitted: number): string {
  return omitted === 1
    ? "[Fil coupé par Orvel : le message précédent n’est pas affiché ; il reste dans votre messagerie.]"
    : `[Fil coupé par Orvel : les ${frenchNumber.format(omitted)} messages précédents ne sont pas affichés ; ils restent dans votre messagerie.]`
}
