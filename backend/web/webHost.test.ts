import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { expect, onTestFinished, test } from "vitest"
import { families } from "#backend/families.ts"
import { startService } from "#backend/startService.ts"
import { startIdentityService } from "#tests/stand-ins/identity/identityService.ts"

const ADDRESS = "http://localhost:3100"

/** The service as the host of its pages, and a browser that keeps the cookies it is given. */
async function openBrowser(environment: NodeJS.ProcessEnv = {}) {
  const folder = mkdtempSync(join(tmpdir(), "orvel-test-"))
  const pages = join(folder, "pages")
  mkdirSync(pages)
  writeFileSync(join(pages, "index.html"), "<title>Orvel</title>")
  // Seconds added to the real time. The service reads it through `now`, so a test changes the hour
  // by setting this field.
  const clock = { seconds: 0 }
  const service = await startService({
    families,
    port: 3100,
    fetch,
    now: () => new Date(Date.now() + clock.seconds * 1_000),
    environment: {
      ORVEL_BOITE_NOIRE: folder,
      ORVEL_WEB_PAGES: pages,
      ALLOWED_ORIGINS: ADDRESS,
      ...environment,
    },
  })
  onTestFinished(() => {
    service.close()
    rmSync(folder, { recursive: true })
  })
  // Plays the browser's cookie store, and lets a test take a cookie out or put an old one back.
  const cookies = new Map<string, string>()

  // With a body it sends a POST, without one a GET. The given headers and fields come last and so
  // replace the usual ones, which is how a test poses as another page.
  async function call(path: string, body?: object, headers: Record<string, string> = {}) {
    const response = await service.answer(
      new Request(ADDRESS + path, {
        method: body ? "POST" : "GET",
        headers: {
          host: "localhost:3100",
          cookie: [...cookies].map((pair) => pair.join("=")).join("; "),
          ...(body ? { origin: ADDRESS } : { "sec-fetch-site": "same-origin" }),
          ...headers,
        },
        body: body && JSON.stringify({ _csrf: cookies.get("orvel-csrf-token"), ...body }),
      }),
    )
    for (const cookie of response.headers.getSetCookie()) {
      // From `a=b; Path=/` this takes `a` and `b`; the attributes, expiry included, are ignored.
      const [, name, value] = /^([^=]+)=([^;]*)/.exec(cookie)!
      // An empty value is how the service takes a cookie back.
      if (value) cookies.set(name!, value)
      else cookies.delete(name!)
    }
    return response
  }
  return { folder, clock, cookies, call }
}

async function openSignInBrowser() {
  const identity = await startIdentityService()
  onTestFinished(() => identity.stop())
  identity.accounts.create({ email: "anne@moe.test", password: " Chantier ", tenantId: "moe" })
  const browser = await openBrowser({
    NEXT_PUBLIC_SUPABASE_URL: identity.url,
    NEXT_PUBLIC_SUPABASE_ANON_KEY: identity.anonymousToken,
  })
  // The page is loaded before signing in, so that cookies it sets are there for `call`, which
  // repeats one of them as `_csrf`.
  await browser.call("/")
  // The spaces around the name are to be ignored, while those of the password belong to it:
  // "Chantier" without them is refused in the first test.
  const signIn = (password = " Chantier ") =>
    browser.call("/login", { username: " anne@moe.test ", password, remember: true })
  return { ...browser, identity, signIn }
}

test("an account works by its cookie, past the end of its token, until it signs out", async () => {
  const { call, clock, cookies, signIn } = await openSignInBrowser()
  expect((await call("/api/moex/projects")).status).toBe(401)
  expect((await signIn("Chantier")).status).toBe(401)

  const answer = await signIn()
  expect(await answer.json()).toMatchObject({ success: true, user: { email: "anne@moe.test" } })
  expect(answer.headers.getSetCookie()[0]).toMatch(/HttpOnly.*SameSite=Strict/)
  expect((await call("/api/moex/projects")).status).toBe(200)
  // An hour on, the first token is due for renewal, and the next call must succeed without a new
  // sign-in.
  clock.seconds = 3_600
  expect((await call("/api/moex/projects")).status).toBe(200)
  expect(await (await call("/api/auth/user")).json()).toMatchObject({ user: { email: "anne@moe.test" } })

  // The cookie is kept and put back after signing out, to show that the session itself has ended
  // and not just its cookie.
  const session = cookies.get("orvel-session")!
  await call("/logout", {})
  expect(cookies.has("orvel-session")).toBe(false)
  cookies.set("orvel-session", session)
  expect((await call("/api/moex/projects")).status).toBe(401)
})

test("a session that the identity service refuses has ended; one that it can't be asked about stands", async () => {
  const { call, clock, identity, signIn } = await openSignInBrowser()
  await signIn()
  clock.seconds = 3_600
  // The token is due, but the identity service fails: the request is refused with 503, and the
  // same session works again once the failure is lifted.
  identity.state.failure = 503
  expect((await call("/api/moex/projects")).status).toBe(503)
  identity.state.failure = undefined
  expect((await call("/api/moex/projects")).status).toBe(200)
  identity.accounts.closeAll()
  // The token was renewed at 3,600 seconds, so the clock must move on by more than another hour
  // before the service asks again and learns that the account's sessions are closed.
  clock.seconds = 7_300
  expect((await call("/api/moex/projects")).status).toBe(401)
})

test("no other page makes the browser sign in, write or look into folders", async () => {
  const { call, signIn } = await openSignInBrowser()
  await signIn()
  const project = { name: "Halle" }
  // The same host on another port is another origin.
  expect((await call("/api/moex/projects", project, { origin: "http://localhost:8080" })).status).toBe(403)
  // Another port of `localhost` still counts as the same site, so only `same-origin` may pass.
  const other = { "sec-fetch-site": "same-site" }
  expect((await call("/api/directory/browse?path=&showFiles=true", undefined, other)).status).toBe(403)
  // The invented value replaces the one from the cookie, and the two no longer agree.
  expect((await call("/logout", { _csrf: "invented" })).status).toBe(403)
  // The refused sign-out must have left the session as it was.
  expect((await call("/api/moex/projects")).status).toBe(200)
})

test("without an identity service whoever is there signs in", async () => {
  const { call } = await openBrowser()
  const answer = await call("/login", { username: "x", password: "y" })
  expect(await answer.json()).toMatchObject({ success: true, user: { id: "local-owner" } })
  // There are no accounts to add to here, so registering is a conflict.
  expect((await call("/api/auth/register", { email: "x@y.fr", password: "y" })).status).toBe(409)
})

test("shows the folders of the computer, one at a time", async () => {
  const { call, folder } = await openBrowser()
  // "Lot 10" comes before "Lot 2" letter by letter but after it by number, and the name with a dot
  // must not show.
  for (const name of ["Lot 10", "Lot 2", ".caché"])
    mkdirSync(join(folder, "chantier", name), { recursive: true })
  writeFileSync(join(folder, "chantier/CCTP.pdf"), "")
  const browse = async (name: string, showFiles = false) => {
    const query = new URLSearchParams({ path: join(folder, name), showFiles: String(showFiles) })
    const response = await call(`/api/directory/browse?${query}`)
    return response.json() as Promise<{ items: { name: string }[]; error?: string; parentPath: string }>
  }
  // The file in the folder is missing here because `showFiles` is false.
  expect((await browse("chantier")).items.map(({ name }) => name)).toEqual(["Lot 2", "Lot 10"])
  expect((await browse("chantier", true)).items).toContainEqual({
    name: "CCTP.pdf",
    path: join(folder, "chantier/CCTP.pdf"),
    isDirectory: false,
    isFile: true,
  })
  expect((await browse("chantier")).parentPath).toBe(folder)
  expect((await browse("absent")).error).toBe("Ce dossier n’existe plus.")
})
