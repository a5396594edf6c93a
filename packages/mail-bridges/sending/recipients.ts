/*
 * Turns address texts into recipients, and recipients into a mail header or a Graph object.
 * Reading first regroups the pieces of each text, then separates name from address; writing quotes
 * or encodes the name only when its characters demand it.
 */
import type { GraphRecipient } from "../reading/graphApi.ts"
import { listeAdresses } from "../reading/mailFields.ts"
import { encodeEnteteRfc2047 } from "./mimeMessage.ts"

export interface Recipient {
  readonly address: string
  readonly name?: string
}

/** Reads bare addresses, and those that carry a name: "Dupont, Jean" <jean@exemple.fr>. */
export function readRecipients(texts: readonly string[]): Recipient[] {
  return texts.flatMap(splitAddresses).map((text) => {
    const [, name = "", address] = /^(.*?)\s*<([^<>]*@[^<>]*)>$/s.exec(text) ?? []
    if (!address) return { address: text }
    // Strips the outer quotes and undoes backslash escapes; a name that merely repeats the address
    // is dropped.
    const bareName = name.replace(/^"(.*)"$/s, (_, inside: string) => inside.replace(/\\(.)/g, "$1"))
    return bareName && bareName !== address ? { address, name: bareName } : { address }
  })
}

/** A name without quotes may hold a comma: what has no address belongs to what follows. */
function splitAddresses(text: string): string[] {
  const addresses: string[] = []
  let pending = ""
  for (const item of listeAdresses(text)) {
    pending += item
    if (item.includes("@")) {
      addresses.push(pending)
      pending = ""
    } else pending += ", "
  }
  // A remainder without any address gives the whole text back unsplit, so nothing is lost
  // silently.
  return pending ? [text] : addresses
}

export function recipientHeader({ address, name }: Recipient): string {
  if (!name) return address
  if (/^[\w !#$%&'*+/=?^`{|}~-]*$/.test(name)) return `${name} <${address}>`
  const word = encodeEnteteRfc2047(name)
  // An unchanged word means that no encoding was needed, only quotes, with inner quotes and
  // backslashes escaped.
  return `${word === name ? `"${name.replace(/["\\]/g, "\\$&")}"` : word} <${address}>`
}

export function graphRecipient(recipient: Recipient): GraphRecipient {
  return { emailAddress: recipient }
}
