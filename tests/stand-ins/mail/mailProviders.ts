/*
 * Starts one server that plays both mail providers and their sign-in. A request is first recorded
 * and perhaps spoiled, then checked for its access token, then counted against the quota, and only
 * then reaches the routes of its mailbox. The mailboxes returned are the very objects that the
 * routes read, so a test can change one directly and see it in the next answer.
 */
import type { AddressInfo } from "node:net"
import { serve } from "@hono/node-server"
import { Hono } from "hono"
import type { MailboxAccess, MailHosts } from "#mail-bridges/provider.ts"
import { faults, type ProviderContext } from "./faults.ts"
import { gmailMailbox } from "./gmailMailbox.ts"
import { gmailRoutes } from "./gmailRoutes.ts"
import { outlookMailbox } from "./outlookMailbox.ts"
import { outlookRoutes } from "./outlookRoutes.ts"
import { signIn } from "./signIn.ts"

export type MailProviders = Awaited<ReturnType<typeof startMailProviders>>

interface MailProvidersOptions {
  port?: number
  gmailAddress?: string
  outlookAddress?: string
  /** Under which Graph gives its links, when the application knows it by another address than the stand-in's own. */
  graphAddress?: string
  now?: () => number
}

/** Gmail and Outlook on one loopback port, each with one mailbox in memory, and all it takes to connect them. */
export async function startMailProviders({
  port = 0,
  gmailAddress = "anne.martin@gmail.test",
  outlookAddress = "anne.martin@outlook.test",
  graphAddress,
  now = Date.now,
}: MailProvidersOptions = {}) {
  // Empty until the server listens. The Graph routes therefore get a function that reads it later,
  // not its value now.
  let root = ""
  const traffic = faults()
  const consent = signIn({ google: gmailAddress, outlook: outlookAddress })
  const gmail = gmailMailbox(gmailAddress, now)
  const outlook = outlookMailbox(outlookAddress, now)
  const gmailApi = gmailRoutes(gmail)
  const graph = outlookRoutes(outlook, () => graphAddress ?? `${root}/graph/v1.0`, now)
  /** Requests that each provider still takes before it refuses for lack of quota. */
  const quota = { gmail: Infinity, outlook: Infinity }

  const app = new Hono<ProviderContext>()
  // Registered first, so that refused requests are recorded too, and a planned status is answered
  // without a token check or loss of quota.
  app.use(traffic.middleware)
  app.use("/gmail-api/*", async (context, next) => {
    if (!consent.isAllowed(context, "google")) {
      return context.json({ error: { code: 401, message: "Invalid Credentials" } }, 401)
    }
    // With a quota of 2, two requests pass and the third is refused. Infinity stays Infinity when
    // lowered, so there is no limit until a test sets one. A request with a bad token costs
    // nothing, as it is refused above.
    if (quota.gmail-- > 0) return next()
    const message = "Quota exceeded for quota metric 'Queries'."
    return context.json(
      { error: { code: 403, message, errors: [{ reason: "rateLimitExceeded", message }] } },
      403,
    )
  })
  app.use("/graph/v1.0/me/*", async (context, next) => {
    if (!consent.isAllowed(context, "outlook")) {
      return context.json(
        { error: { code: "InvalidAuthenticationToken", message: "Access token is invalid." } },
        401,
      )
    }
    if (quota.outlook-- > 0) return next()
    return context.json({ error: { code: "TooManyRequests", message: "Too many requests." } }, 429)
  })
  app.route("/gmail-api", gmailApi.app)
  app.route("/graph/v1.0", graph.app)
  app.route("/", consent.app)

  const server = serve({ fetch: app.fetch, hostname: "127.0.0.1", port })
  await new Promise((resolve) => server.once("listening", resolve))
  // Set only after listening, since port 0 leaves the choice of port to the system. The hosts
  // below are built from it at once.
  root = `http://127.0.0.1:${(server.address() as AddressInfo).port}`

  const hosts: MailHosts = {
    gmail: `${root}/gmail-api`,
    googleAuthorization: `${root}/google-accounts`,
    googleUserInfo: `${root}/google-apis`,
    graph: `${root}/graph/v1.0`,
    microsoftLogin: `${root}/microsoft-login`,
    gateway: `${root}/gateway`,
  }
  const access = (provider: "google" | "outlook"): MailboxAccess => {
    // Taken once, when the providers start: the bridges get this same token at each call, even
    // after access is revoked.
    const token = consent.accessToken(provider)
    return { accessToken: async () => token }
  }

  return {
    hosts,
    gmail: Object.assign(gmail, { access: access("google"), expirePages: gmailApi.expirePages }),
    outlook: Object.assign(outlook, { access: access("outlook"), expireLinks: graph.expireLinks }),
    quota,
    consent: { state: consent.state, revoke: consent.revoke },
    requests: traffic.requests,
    spoil: traffic.spoil,
    stop: () =>
      new Promise<void>((resolve) => {
        // Closing waits for open connections, including requests left without an answer, so they
        // are cut right after.
        server.close(() => resolve())
        if ("closeAllConnections" in server) server.closeAllConnections()
      }),
  }
}
