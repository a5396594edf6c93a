import { timingSafeEqual } from "node:crypto"
import type { IncomingHttpHeaders } from "node:http"

/** The signed-in user for whom the bridges act. */
export interface MailOwner {
  readonly userId: string
  readonly tenantId: string
  /** Only when the identity service has confirmed the address. */
  readonly verifiedEmail?: string
}

export interface MailCaller {
  configureMailCapability(value: string): void
  setMailOwner(owner: MailOwner | null): void
  onMailOwnerChange(listener: () => void): void
  /** Key of the current owner; empty when there is none. */
  currentMailOwner(): string
  currentMailOwnerEmail(): string | null
  isMailCallerAllowed(request: { headers: IncomingHttpHeaders }): boolean
}

const SHORTEST_CAPABILITY = 32

/** Names one user of one firm. Stored with the tokens of each mailbox. */
export function mailOwnerKey(owner: MailOwner | null): string {
  return owner ? JSON.stringify([owner.tenantId, owner.userId]) : ""
}

/** Knows the secret of the run that the local backend shares, and the user for whom a request may act. */
export function createMailCaller(): MailCaller {
  let capability = ""
  let owner: MailOwner | null = null
  const listeners = new Set<() => void>()

  return {
    configureMailCapability(value) {
      if (!value || value.length < SHORTEST_CAPABILITY) {
        throw new Error("Mail bridge capability missing or too short.")
      }
      capability = value
    },

    setMailOwner(next) {
      const changed = mailOwnerKey(next) !== mailOwnerKey(owner)
      owner = next
      if (changed) for (const listener of listeners) listener()
    },

    onMailOwnerChange: (listener) => void listeners.add(listener),
    currentMailOwner: () => mailOwnerKey(owner),
    currentMailOwnerEmail: () => owner?.verifiedEmail?.toLowerCase() ?? null,

    isMailCallerAllowed({ headers }) {
      const ownerHeader = Buffer.from(mailOwnerKey(owner)).toString("base64url")
      return (
        capability !== "" &&
        owner !== null &&
        sameSecret(headers["x-orvel-mail-capability"], capability) &&
        headers["x-orvel-mail-owner"] === ownerHeader
      )
    },
  }
}

function sameSecret(given: string | string[] | undefined, expected: string): boolean {
  if (typeof given !== "string") return false
  const [left, right] = [Buffer.from(given), Buffer.from(expected)]
  return left.length === right.length && timingSafeEqual(left, right)
}
