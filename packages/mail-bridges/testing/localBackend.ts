/*
 * Lets tests play the local backend in front of a bridge. The caller check and the requests use
 * the same owner and capability, so by default a request carries what the check was set up with.
 * Tests override or remove single headers to see how a bridge treats the rest.
 */
import { createServer, request as httpRequest } from "node:http"
import type { AddressInfo } from "node:net"
import { createMailCaller, type MailCaller, type MailOwner, mailOwnerKey } from "../caller/mailCaller.ts"

export const OWNER: MailOwner = { userId: "anne", tenantId: "cabinet" }
const CAPABILITY = "0123456789abcdef".repeat(4)

export interface BridgeReply {
  readonly status: number
  readonly headers: NodeJS.Dict<string | string[]>
  readonly text: string
  readonly body: unknown
}

/** A caller check that lets the local backend in, for `OWNER`. */
export function signedInCaller(): MailCaller {
  const caller = createMailCaller()
  caller.configureMailCapability(CAPABILITY)
  caller.setMailOwner(OWNER)
  return caller
}

/** Calls a bridge as the local backend does; a header given as undefined is left out. */
export function askBridge(
  port: number,
  method: string,
  path: string,
  body?: unknown,
  headers: Record<string, string | undefined> = {},
): Promise<BridgeReply> {
  // The caller's headers come last and win over the defaults. Names must match in case to replace
  // one: `Host`, not `host`.
  const all = {
    Host: `127.0.0.1:${port}`,
    Origin: "http://localhost:3847",
    "x-orvel-mail-capability": CAPABILITY,
    "x-orvel-mail-owner": Buffer.from(mailOwnerKey(OWNER)).toString("base64url"),
    ...headers,
  }
  // Passing undefined for `Origin`, for example, sends the request without it.
  const sent = Object.fromEntries(Object.entries(all).filter(([, value]) => value !== undefined))
  return new Promise((resolve, reject) => {
    const request = httpRequest(
      { host: "127.0.0.1", port, method, path, headers: sent },
      async (response) => {
        const text = Buffer.concat(await response.toArray()).toString()
        const { statusCode: status = 0 } = response
        resolve({ status, headers: response.headers, text, body: text ? JSON.parse(text) : null })
      },
    )
    request.on("error", reject)
    // A string goes out as it stands, which allows a body that isn't valid JSON; other values are
    // serialised.
    request.end(typeof body === "string" || body === undefined ? body : JSON.stringify(body))
  })
}

export async function freePort(): Promise<number> {
  const server = createServer()
  // Port 0 has the system pick an unused port.
  await new Promise<void>((listening) => server.listen(0, "127.0.0.1", listening))
  // Read before closing, because a closed server no longer has an address.
  const { port } = server.address() as AddressInfo
  await new Promise((closed) => server.close(closed))
  return port
}
