import type { IncomingMessage } from "node:http"
import type { MailboxAuthorization } from "../authorization/mailboxAuthorization.ts"
import { BridgeRefusal } from "./bridgeAnswer.ts"
import type { BridgeRoute } from "./mailboxRoutes.ts"
import { parseBody } from "./requestBody.ts"

/** The mailbox that a request addresses, and how the request stays tied to its caller. */
export interface AddressedMailbox<Mailbox> {
  readonly authorization: MailboxAuthorization
  readonly notConnected: string
  readonly routes: ReadonlyMap<string, BridgeRoute<Mailbox>>
  /** Made anew for every request; null when the mailbox cannot serve. */
  readonly open: () => Promise<Mailbox | null>
  /** Fails when the request may no longer act on this mailbox. */
  readonly checkCaller: () => void
}

export async function mailboxStatus(
  authorization: MailboxAuthorization,
): Promise<{ connected: boolean; email: string | null }> {
  const connected = authorization.isConnected()
  return { connected, email: connected ? await authorization.getEmail().catch(() => null) : null }
}

/** Runs the route of that name on the mailbox. */
export async function askMailbox<Mailbox>(
  { authorization, notConnected, routes, open, checkCaller }: AddressedMailbox<Mailbox>,
  routeName: string,
  request: IncomingMessage,
): Promise<object> {
  const mailbox = authorization.isConnected() ? await open() : null
  if (!mailbox) throw new BridgeRefusal(401, { error: notConnected })
  const route = request.method === "POST" ? routes.get(routeName) : undefined
  if (!route) throw new BridgeRefusal(404, { error: "Route inconnue" })
  const body = route.withoutBody ? {} : await parseBody(request)
  try {
    checkCaller()
    const answer = await route.run(mailbox, body)
    checkCaller()
    return answer
  } catch (error) {
    throw route.refusal?.(error) ?? error
  }
}
