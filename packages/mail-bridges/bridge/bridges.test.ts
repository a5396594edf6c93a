/*
 * Runs the Gmail and Outlook bridges on a free local port and asks them over their routes, while a
 * callback plays the mail provider. Each test calls start, which fakes the mailbox connections,
 * signs a caller in and hands back short post and get helpers that return a status and a body. The
 * environment records the requests that went out to the provider, so a test can check both the
 * answer and what was asked for it. A first suite holds for both bridges; two further ones cover
 * what differs between them.
 */
import { afterEach, describe, expect, it } from "vitest"
import type { MailboxAuthorization } from "../authorization/mailboxAuthorization.ts"
import type { MailCaller } from "../caller/mailCaller.ts"
import { askBridge, freePort, signedInCaller } from "../testing/localBackend.ts"
import { testEnvironment, type TestEnvironment } from "../testing/testEnvironment.ts"
import type { BridgeServer } from "./bridgeServer.ts"
import { createGmailBridge } from "./gmailBridge.ts"
import { createOutlookBridge } from "./outlookBridge.ts"

interface Started {
  readonly environment: TestEnvironment
  readonly caller: MailCaller
  post(path: string, body?: object): Promise<[status: number, body: unknown]>
  get(path: string): Promise<[status: number, body: unknown]>
}

/**
 * Holds the bridges that the running test has started. The splice empties the list while it is
 * walked, so a bridge is stopped once and the next test begins with none.
 */
const running: BridgeServer[] = []
afterEach(() => running.splice(0).forEach((bridge) => bridge.stop()))

/**
 * A null address stands for a mailbox that is not connected. The token contains the address, which
 * lets a test read from the authorization header which connection served a request. The last three
 * members make the test fail if a bridge route ever reaches them.
 */
function connection(address: string | null): MailboxAuthorization {
  return {
    isConnected: () => address !== null,
    accessToken: async () => `jeton-${address}`,
    getEmail: async () => address,
    getAuthUrl: () => expect.unreachable(),
    handleCallback: () => expect.unreachable(),
    disconnect: () => expect.unreachable(),
  }
}

/** A bridge whose provider gives these answers, connected unless told otherwise. */
async function start(
  provider: "gmail" | "outlook",
  answer: (request: Request) => unknown = () => ({}),
  address: string | null = "anne@chantier.fr",
): Promise<Started> {
  const environment = testEnvironment(answer)
  const caller = signedInCaller()
  const port = await freePort()
  // Only Gmail has two connections. The address given to start governs the classic one, while the
  // agent's stays connected, so a null address separates the two.
  const bridge =
    provider === "gmail"
      ? createGmailBridge(
          { classic: connection(address), agent: connection("agent@chantier.fr") },
          caller,
          environment,
          port,
        )
      : createOutlookBridge(connection(address), caller, environment, port)
  running.push(bridge)
  bridge.start()
  // Exactly one logged line is taken as the sign that the bridge is up; requests sent earlier
  // could find nobody listening.
  await expect.poll(() => environment.lines).toHaveLength(1)
  const ask = async (method: string, path: string, body?: object): Promise<[number, unknown]> => {
    const reply = await askBridge(port, method, path, body)
    return [reply.status, reply.body]
  }
  return {
    environment,
    caller,
    post: (path, body) => ask("POST", path, body),
    get: (path) => ask("GET", path),
  }
}

/**
 * Builds the refusal with the message inside an error object, from which the tests expect "non" to
 * come back. A new Response is made at each call because its body can be read only once.
 */
const refusal = (status: number) => Response.json({ error: { code: status, message: "non" } }, { status })

describe.each([
  ["gmail", "Gmail non connecte. Allez dans Parametres > Connecter Gmail."],
  ["outlook", "Outlook non connecte. Allez dans Parametres > Connecter Outlook."],
] as const)("%s", (provider, notConnected) => {
  it("tells whether the mailbox is connected", async () => {
    const { get } = await start(provider)
    expect(await get(`/${provider}/status`)).toEqual([200, { connected: true, email: "anne@chantier.fr" }])

    // Passing undefined brings in the default answer, whereas null is kept as the address, since a
    // default value replaces undefined alone.
    const without = await start(provider, undefined, null)
    expect(await without.get(`/${provider}/status`)).toEqual([200, { connected: false, email: null }])
    expect(await without.post(`/${provider}/search`, { query: "x" })).toEqual([401, { error: notConnected }])
    // The connection is checked before the route is looked up, so even an unknown path gets 401
    // here and not 404.
    expect(await without.post("/inconnu")).toEqual([401, { error: notConnected }])
  })

  it("knows its routes to the letter", async () => {
    const { get, post } = await start(provider)
    const unknown = [404, { error: "Route inconnue" }]
    // The name is known, but apart from status the routes answer to POST alone.
    expect(await get(`/${provider}/search`)).toEqual(unknown)
    // The query string counts as part of the name: the bridge looks for "search?a=1" and finds
    // nothing.
    expect(await post(`/${provider}/search?a=1`)).toEqual(unknown)
    expect(await post(`/${provider}/courrier-autre`)).toEqual(unknown)
    // This name exists on every plain object, so it would be found if the routes were looked up in
    // one instead of in a Map.
    expect(await post(`/${provider}/constructor`)).toEqual(unknown)
    expect(await post("/search")).toEqual(unknown)
  })

  it("refuses a request that lacks a field, before it asks the provider", async () => {
    const { post, environment } = await start(provider)
    const thread = provider === "gmail" ? "threadId" : "conversationId"
    const check = provider === "gmail" ? "tentative" : "brouillon"
    // The bodies vary the ways a field can be lacking: left out, empty, or the falsy number 0. The
    // three courrier routes add a code, because their failures go through the sending refusal.
    const cases: [route: string, body: object, text: string, code?: string][] = [
      ["search", { query: 0 }, "query requis"],
      ["thread", {}, `${thread} requis`],
      ["draft", { subject: "Réunion" }, "subject et body requis"],
      ["send-draft", { draftId: "" }, "draftId requis"],
      ["releve", {}, "query requis"],
      ["message", {}, "messageId requis"],
      ["attachment", { messageId: "m" }, "messageId et attachmentId requis"],
      ["modifier", { lu: true }, "threadId requis"],
      ["courrier-brouillon", {}, "mode d’envoi inconnu", "ENVOI_REFUSE"],
      ["courrier-envoyer", {}, "brouillon requis", "ENVOI_REFUSE"],
      ["courrier-verifier", {}, `${check} requis`, "ENVOI_REFUSE"],
    ]
    for (const [route, body, error, code] of cases) {
      // Spreading an undefined code adds no key, so one expression serves the cases with and
      // without a code.
      expect(await post(`/${provider}/${route}`, body)).toEqual([400, { error, ...(code && { code }) }])
    }
    expect(environment.requests).toEqual([])
  })

  it("says when the reading cursor serves no more", async () => {
    const { post } = await start(provider)
    expect(await post(`/${provider}/boite`, { curseur: "périmé" })).toEqual([
      410,
      {
        error: `Curseur de relève ${provider} périmé : relève complète nécessaire`,
        code: "CURSEUR_PERIME",
      },
    ])
  })

  it("passes the provider's refusal of a sending on, and leaves the outcome open when no answer came", async () => {
    // The callback reads this variable at each request, so the test can turn a provider that
    // refuses into one that never answers without starting a second bridge.
    let answer: unknown = refusal(400)
    const { post } = await start(provider, () => {
      if (answer instanceof Error) throw answer
      return answer
    })
    const send = () => post(`/${provider}/courrier-envoyer`, { brouillon: "b" })
    // The provider's status is present because the provider did answer. After a network failure it
    // is missing, which tells the caller that nobody knows whether the mail left.
    expect(await send()).toEqual([502, { error: "non", code: "FOURNISSEUR", statutFournisseur: 400 }])
    answer = new TypeError("fetch failed")
    expect(await send()).toEqual([502, { error: "fetch failed", code: "FOURNISSEUR" }])
  })
})

describe("Gmail", () => {
  it("passes the fields on as the operations take them", async () => {
    const { post, environment } = await start("gmail", () => ({ id: "r1" }))
    const asked = () => environment.requests.at(-1)!
    await post("/gmail/search", { query: "from:a", maxResults: "5" })
    expect(new URL(asked().url).searchParams.get("maxResults")).toBe("5")
    // Zero counts as no number, so the route falls back to 10, while the text "5" above is
    // converted and kept.
    await post("/gmail/search", { query: "from:a", maxResults: 0 })
    expect(new URL(asked().url).searchParams.get("maxResults")).toBe("10")

    // The text "oui" is not a boolean and is dropped, so no label changes for it; the true archive
    // flag alone takes the thread out of the inbox.
    await post("/gmail/modifier", { threadId: "t", lu: "oui", archive: true })
    expect(await asked().json()).toEqual({ addLabelIds: [], removeLabelIds: ["INBOX"] })

    // None of the three entries survives: the first has no content, and the other two have no
    // fields at all. The draft must then be written as a plain message without parts.
    const attachments = [{ filename: "plan.pdf" }, null, "x"]
    const [status] = await post("/gmail/draft", { subject: "s", body: "b", attachments })
    expect(status).toBe(200)
    const { message } = await asked().json()
    expect(Buffer.from(message.raw, "base64url").toString()).not.toContain("multipart")
  })

  it("keeps the agent to its own connection and its own routes", async () => {
    // The null leaves the classic mailbox unconnected, which proves that the agent's answers do
    // not lean on it.
    const { get, post, environment } = await start("gmail", () => ({ labels: [] }), null)
    expect(await get("/gmail/agent/status")).toEqual([200, { connected: true, email: "agent@chantier.fr" }])
    expect(await post("/gmail/agent/labels")).toEqual([200, { labels: [] }])
    expect(environment.requests[0]!.headers.get("authorization")).toBe("Bearer jeton-agent@chantier.fr")
    // The last entry doubles the prefix: "/gmail/agent/agent/status" leaves the name
    // "agent/status", which is not among the agent's routes.
    for (const route of ["boite", "modifier", "courrier-envoyer", "agent/status"]) {
      expect(await post(`/gmail/agent/${route}`, {})).toEqual([
        403,
        { error: "Action non autorisée pour la connexion Gmail de l’agent." },
      ])
    }
  })

  // The three statuses take three paths: 403 is translated for the Gmail bridge as a whole, 404 by
  // the message route alone, and 500 passes through with the provider's own text.
  it("tells a right that is missing, a message that is gone and any other failure apart", async () => {
    let status = 403
    const { post } = await start("gmail", () => refusal(status))
    const read = () => post("/gmail/message", { messageId: "m" })
    expect(await read()).toMatchObject([403, { code: "DROIT_INSUFFISANT" }])
    status = 404
    expect(await read()).toEqual([404, { error: "Message Gmail introuvable.", code: "MESSAGE_INTROUVABLE" }])
    status = 500
    expect(await read()).toEqual([500, { error: "non" }])
  })

  it("hands nothing over once the user has changed", async () => {
    // The user changes while the provider is answering, after the mailbox was opened for the
    // former one. The check that follows the route's run must then withhold the result.
    const { post, caller, environment } = await start("gmail", () => {
      caller.setMailOwner({ userId: "marc", tenantId: "cabinet" })
      return { id: "m", threadId: "t" }
    })
    expect(await post("/gmail/courrier-envoyer", { brouillon: "b" })).toEqual([
      502,
      { error: "Session Gmail remplacée.", code: "FOURNISSEUR" },
    ])
    // The one request had already gone out; what is held back is its answer. The next call still
    // names the former owner and is turned away with 403.
    expect(environment.requests).toHaveLength(1)
    expect(await post("/gmail/labels")).toEqual([403, { error: "Forbidden" }])
  })
})

describe("Outlook", () => {
  it("asks the provider nothing more once the user has changed", async () => {
    const { post, caller, environment } = await start("outlook", () => {
      caller.setMailOwner({ userId: "marc", tenantId: "cabinet" })
      // The link to a next page would make the reading go on, but the second page needs the token
      // again, and that is refused for the former user. Hence one request and a plain 500, since
      // this route has no refusal of its own.
      return { value: [{ id: "m1" }], "@odata.nextLink": "https://graph.microsoft.com/v1.0/suite" }
    })
    expect(await post("/outlook/releve", { query: "x" })).toEqual([500, { error: "Outlook non connecte" }])
    expect(environment.requests).toHaveLength(1)
  })

  it("lists the folders under the name that both bridges use", async () => {
    // Graph calls the field displayName; the bridge must give it out as name, inside labels, as
    // Gmail does.
    const { post } = await start("outlook", () => ({ value: [{ id: "d1", displayName: "Chantier" }] }))
    expect(await post("/outlook/folders")).toMatchObject([200, { labels: [{ id: "d1", name: "Chantier" }] }])
  })
})
