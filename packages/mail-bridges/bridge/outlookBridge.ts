/*
 * Serves the Outlook mailbox over a local HTTP bridge. The path after "/outlook/" names the route;
 * status is answered from the authorization alone, and the rest goes through askMailbox with the
 * common routes and three of Outlook's own. The tie to the caller lies in the access object:
 * reading and sending take their token from it, and it refuses once the user has changed.
 */
import type { IncomingMessage } from "node:http"
import type { MailboxAuthorization } from "../authorization/mailboxAuthorization.ts"
import type { MailCaller } from "../caller/mailCaller.ts"
import type { MailEnvironment } from "../provider.ts"
import { outlookReading } from "../reading/outlookReading.ts"
import { outlookSending } from "../sending/outlookSending.ts"
import { type BridgeServer, createBridgeServer } from "./bridgeServer.ts"
import { askMailbox, mailboxStatus } from "./mailboxBridge.ts"
import { type BridgeRoute, commonRoutes } from "./mailboxRoutes.ts"
import { requiredTexts } from "./requestBody.ts"

const BRIDGE_PORT = 4849

type OutlookMailbox = ReturnType<typeof outlookReading> & ReturnType<typeof outlookSending>

/**
 * The common routes come with Outlook's names for the thread and for the check of a sending. The
 * folders are returned as labels, the name that Gmail uses too.
 */
const ROUTES = new Map<string, BridgeRoute<OutlookMailbox>>([
  ...commonRoutes("conversationId", "brouillon"),
  ["folders", { run: async (outlook) => ({ labels: await outlook.listFolders() }), withoutBody: true }],
  [
    "message-courrier",
    { run: async (outlook, body) => outlook.lireMessageCourrier(requiredTexts(body, "messageId").messageId) },
  ],
  [
    "piece-courrier",
    {
      async run(outlook, body) {
        const { messageId, attachmentId } = requiredTexts(body, "messageId", "attachmentId")
        return outlook.pieceCourrier(messageId, attachmentId)
      },
    },
  ],
])

export function createOutlookBridge(
  authorization: MailboxAuthorization,
  { isMailCallerAllowed }: Pick<MailCaller, "isMailCallerAllowed">,
  environment: MailEnvironment,
  port = BRIDGE_PORT,
): BridgeServer {
  async function answer(request: IncomingMessage): Promise<object> {
    // The whole rest of the URL is the name, including any query string; a URL without the prefix
    // gives an empty name and ends as an unknown route.
    const routeName = /^\/outlook\/(.*)$/.exec(request.url ?? "")?.[1] ?? ""
    if (request.method === "GET" && routeName === "status") return mailboxStatus(authorization)

    const access = {
      // Runs each time a token is asked for, not once per request, so a reading over several pages
      // stops between two of them when the user changes.
      async accessToken() {
        // A request of the former user must not go on with the mailbox of the next one.
        if (!isMailCallerAllowed(request)) throw new Error("Outlook non connecte")
        return authorization.accessToken()
      },
    }
    const mailbox = {
      authorization,
      notConnected: "Outlook non connecte. Allez dans Parametres > Connecter Outlook.",
      routes: ROUTES,
      // Never null, so for Outlook the 401 comes from isConnected alone; a token that fails shows
      // up later, inside the route.
      open: async () => ({ ...outlookReading(environment, access), ...outlookSending(environment, access) }),
      // Nothing to do here, since the check is made in accessToken above.
      checkCaller: () => {},
    }
    return askMailbox(mailbox, routeName, request)
  }

  return createBridgeServer({
    name: "outlook-bridge",
    port,
    isMailCallerAllowed,
    answer,
    log: environment.log,
  })
}
