/*
 * Follows one Outlook mailbox through the assembled bridges: session, consent, requests to the
 * loopback bridge, then disconnection and sign-out. Outside services are played by a single
 * function that answers by path, and the browser by a direct call to the redirect address. The
 * status route is asked after each stage, so the steps depend on their order.
 */
import { mkdtempSync, readFileSync, rmSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { expect, it, onTestFinished } from "vitest"
import { createMailBridges } from "./index.ts"
import { askBridge, OWNER } from "./testing/localBackend.ts"
import { takeMailPorts } from "./testing/takeMailPorts.ts"
import { testEnvironment, testKeychain } from "./testing/testEnvironment.ts"

it("connects a mailbox through the browser, serves it to the local backend, and gives it up", async () => {
  await takeMailPorts()
  const userDataFolder = mkdtempSync(join(tmpdir(), "orvel-messagerie-"))
  onTestFinished(() => rmSync(userDataFolder, { recursive: true }))

  // Three parts joined by dots, with the JSON in the middle one, where a token's payload is read.
  const encoded = (content: object) => `e.${Buffer.from(JSON.stringify(content)).toString("base64url")}.s`
  const environment = testEnvironment(({ url }) => {
    const { pathname } = new URL(url)
    if (pathname === "/auth/v1/user") return { id: OWNER.userId, app_metadata: { tenant_id: OWNER.tenantId } }
    if (pathname === "/oauth/config") return { outlook: { client_id: "orvel" } }
    if (pathname === "/oauth/outlook/exchange") {
      return { access_token: "secret", expires_in: 3600, id_token: encoded({ upn: "anne@chantier.fr" }) }
    }
    // Any other path gets this folder list, which the folders route turns into labels.
    return { value: [{ id: "d1", displayName: "Chantier" }] }
  })

  const bridges = createMailBridges({
    ...environment,
    userDataFolder,
    protectedStorage: testKeychain(),
    identityEnvironment: () => ({ NEXT_PUBLIC_SUPABASE_URL: "https://identite.test" }),
    async openExternal(address) {
      const consent = new URL(address).searchParams
      // Plays the user's consent: the redirect address and the state both come from the consent
      // address, as a provider would send them back.
      await fetch(`${consent.get("redirect_uri")}?code=c&state=${consent.get("state")}`)
    },
  })
  // Given before the first request, because the bridges refuse everything until they have it.
  bridges.configureMailCapability("0123456789abcdef".repeat(4))
  bridges.startOutlookBridge()
  onTestFinished(bridges.stopOutlookBridge)
  // Starting does not wait for the port: the logged line tells when requests can be sent.
  await expect.poll(() => environment.lines).toContain("[outlook-bridge] Listening on http://127.0.0.1:4849")
  const status = async () => (await askBridge(4849, "GET", "/outlook/status")).body

  // The shared secret is not enough: without a session, there is no owner to act for.
  expect(await status()).toEqual({ error: "Forbidden" })
  // The clock counts milliseconds and "exp" seconds, hence the division; 3,600 more makes one
  // hour. The subject must equal the id that the identity service returns.
  await bridges.session.set(encoded({ sub: OWNER.userId, exp: environment.clock.now() / 1000 + 3600 }))
  expect(await status()).toEqual({ connected: false, email: null })

  expect(await bridges.connecterCompte("outlook", null)).toEqual({
    success: true,
    account: { id: "outlook", provider: "outlook", address: "anne@chantier.fr" },
  })
  expect(await status()).toEqual({ connected: true, email: "anne@chantier.fr" })
  expect((await askBridge(4849, "POST", "/outlook/folders")).body).toMatchObject({
    labels: [{ name: "Chantier" }],
  })
  // Latin-1 gives one character per byte, so the encrypted file can be searched for the access
  // token whatever its bytes.
  expect(readFileSync(join(userDataFolder, "outlook-store"), "latin1")).not.toContain("secret")

  expect(await bridges.deconnecterCompte("outlook")).toEqual({ success: true })
  expect(await status()).toEqual({ connected: false, email: null })
  // Null signs out without an error and takes the owner away, so the bridge refuses again.
  await bridges.session.set(null)
  expect(await status()).toEqual({ error: "Forbidden" })
})
