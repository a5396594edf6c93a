/*
 * Serves the Gmail mailbox over a local HTTP bridge, for two connections: the user's own and the
 * agent's. The URL decides which one a request addresses, and the agent is held to a shorter list
 * of routes. A mailbox is then built for that single request from one access token, and askMailbox
 * runs the route on it. The caller is checked again after each wait, because another user may sign
 * in while a request is under way.
 */
import type { IncomingMessage } from "node:http"
import type { GmailPurpose } from "../authorization/gmailAuthorization.ts"
import type { MailboxAuthorization } from "../authorization/mailboxAuthorization.ts"
import type { MailCaller } from "../caller/mailCaller.ts"
import type { MailEnvironment } from "../provider.ts"
import { gmailReading } from "../reading/gmailReading.ts"
import { hasStatus } from "../reading/providerApi.ts"
import { gmailSending } from "../sending/gmailSending.ts"
import { BridgeRefusal } from "./bridgeAnswer.ts"
import { type BridgeServer, createBridgeServer } from "./bridgeServer.ts"
import { askMailbox, mailboxStatus } from "./mailboxBridge.ts"
import { type BridgeRoute, commonRoutes } from "./mailboxRoutes.ts"

const BRIDGE_PORT = 4848

type GmailMailbox = ReturnType<typeof gmailReading> & ReturnType<typeof gmailSending>

/**
 * Kept under a name of its own so that the message entry below can reuse its run while adding a
 * refusal.
 */
const common = commonRoutes("threadId", "tentative")

/**
 * A later entry replaces an earlier one of the same name, so the message route must stand after
 * the spread common routes.
 */
const ROUTES = new Map<string, BridgeRoute<GmailMailbox>>([
  ...common,
  ["labels", { run: async (gmail) => ({ labels: await gmail.listLabels() }), withoutBody: true }],
  [
    "message",
    {
      run: common.get("message")!.run,
      // Returning null leaves any other failure as it was, so a 403 can still be translated
      // further up.
      refusal: (error) =>
        hasStatus(error, 404)
          ? new BridgeRefusal(404, { error: "Message Gmail introuvable.", code: "MESSAGE_INTROUVABLE" })
          : null,
    },
  ],
])

/** The assistant reads, searches and drafts; it neither files the user's mails nor sends registered ones. */
const AGENT_ROUTES = new Set([
  "status",
  "search",
  "thread",
  "draft",
  "labels",
  "send-draft",
  "releve",
  "message",
  "attachment",
])

const NOT_CONNECTED: Record<GmailPurpose, string> = {
  classic: "Gmail non connecte. Allez dans Parametres > Connecter Gmail.",
  agent: "Connectez Gmail pour l’agent dans Réglages > E-mail.",
}

export function createGmailBridge(
  authorizations: Record<GmailPurpose, MailboxAuthorization>,
  { isMailCallerAllowed }: Pick<MailCaller, "isMailCallerAllowed">,
  environment: MailEnvironment,
  port = BRIDGE_PORT,
): BridgeServer {
  async function answer(request: IncomingMessage): Promise<object> {
    // "/gmail/agent/search" gives "agent/" and "search"; "/gmail/search" gives no agent part. A
    // URL outside "/gmail/" yields an empty name, which matches no route.
    const [, agent, routeName = ""] = /^\/gmail\/(agent\/)?(.*)$/.exec(request.url ?? "") ?? []
    const purpose = agent ? "agent" : "classic"
    if (purpose === "agent" && !AGENT_ROUTES.has(routeName)) {
      throw new BridgeRefusal(403, { error: "Action non autorisée pour la connexion Gmail de l’agent." })
    }
    const authorization = authorizations[purpose]

    if (request.method === "GET" && routeName === "status") {
      const status = await mailboxStatus(authorization)
      // Checked after the wait for the address, so that the former user's address is not given out
      // once the owner has changed.
      if (!isMailCallerAllowed(request)) throw new BridgeRefusal(403, { error: "Session remplacée." })
      return status
    }

    async function open(): Promise<GmailMailbox | null> {
      // One token for the whole request: it can never go on with the mailbox of the next user.
      const token = await authorization.accessToken().catch(() => null)
      // A token that cannot be had and a caller who is no longer allowed both end as null, which
      // askMailbox answers with 401.
      if (token === null || !isMailCallerAllowed(request)) return null
      const access = { accessToken: async () => token }
      return { ...gmailReading(environment, access), ...gmailSending(environment, access) }
    }

    function checkCaller(): void {
      // Called by askMailbox just before and just after the route runs. On a sending route the
      // error goes through that route's refusal and becomes a 502.
      if (!isMailCallerAllowed(request)) throw new Error("Session Gmail remplacée.")
    }

    const mailbox = { authorization, notConnected: NOT_CONNECTED[purpose], routes: ROUTES, open, checkCaller }
    try {
      return await askMailbox(mailbox, routeName, request)
    } catch (error) {
      // A provider's 403 means that the connection lacks a right, so the user is told to
      // reconnect; anything else goes on unchanged.
      if (!hasStatus(error, 403)) throw error
      throw new BridgeRefusal(403, {
        error: "Droit Gmail insuffisant : reconnectez Gmail dans Réglages ▸ Email.",
        code: "DROIT_INSUFFISANT",
      })
    }
  }

  return createBridgeServer({
    name: "gmail-bridge",
    port,
    isMailCallerAllowed,
    answer,
    log: environment.log,
  })
}
