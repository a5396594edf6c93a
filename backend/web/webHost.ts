/*
 * Builds what a browser meets: the page files, the sign-in and account routes, and the folder
 * listing. With an identity service, one `sessions` object serves the routes, `identifyBrowser`
 * and the check on held lines; without it `sessions` is null and login answers with the local
 * user. A page GET hands out the proof cookie, and each POST here goes through `readProvenBody`
 * before anything else, which compares that cookie with the body's `_csrf`.
 */
import { randomBytes } from "node:crypto"
import type { Server } from "node:http"
import { serveStatic } from "@hono/node-server/serve-static"
import { type Context, Hono } from "hono"
import { getCookie, setCookie } from "hono/cookie"
import { LOCAL_USER } from "#common/identity/remoteUser.ts"
import { Refusal } from "#backend/http/refusal.ts"
import { hasIdentityService, type Identify } from "#backend/identity/identify.ts"
import type { Services } from "#backend/services.ts"
import { holdLines } from "./holdLines.ts"
import { createHostSessions } from "./hostSessions.ts"
import { listDirectory } from "./listDirectory.ts"

/** What the service is besides, for pages that a browser shows: their host, which signs their users in. */
export interface WebHost {
  /** The pages themselves, which anyone may have. */
  pages: Hono
  /** What only our pages may ask. */
  answers: Hono
  /** Knows a browser by its cookie. */
  identify: Identify
  holdLines(server: Server): void
}

const SESSION_COOKIE = "orvel-session"
const PROOF_COOKIE = "orvel-csrf-token"
const OWN_SITE = { path: "/", sameSite: "Strict" } as const
const REMEMBERED_SECONDS = 30 * 24 * 3_600

interface Surroundings {
  /** Holds the built pages. */
  folder: string
  services: Services
  identify: Identify
}

export function createWebHost({ folder, services, identify }: Surroundings): WebHost {
  const sessions = hasIdentityService(services.environment) ? createHostSessions(services) : null
  // Null when there is no identity service, so callers test one value whichever way the service is
  // installed.
  const sessionOf = (headers: Headers) => sessions?.open(cookieIn(headers, SESSION_COOKIE)) ?? null

  const pages = new Hono()
  const files = serveStatic({ root: folder })
  pages.use(async (context, next) => {
    // API paths and other methods pass on untouched: no redirect, no proof cookie, no file lookup.
    if (context.req.method !== "GET" || context.req.path.startsWith("/api/")) return next()
    const address = new URL(context.req.url)
    // The pages call the service under this name: cookies and what the pages keep belong to it alone.
    if (address.hostname === "127.0.0.1")
      return context.redirect(`http://localhost:${address.port}${address.pathname}`)
    // Set only when absent, since a page still holding an earlier value would get a 403. It is not
    // `httpOnly`, so that the page's script can read it and send it back as `_csrf`.
    if (!getCookie(context, PROOF_COOKIE))
      setCookie(context, PROOF_COOKIE, randomBytes(24).toString("base64url"), OWN_SITE)
    return files(context, next)
  })

  const answers = new Hono()
  answers.post("/login", async (context) => {
    const { username, password, remember } = await readProvenBody(context)
    if (!sessions) return context.json({ success: true, user: LOCAL_USER })
    const { session, user } = await sessions.signIn(text(username).trim(), text(password))
    // Without `maxAge` the cookie ends with the browser session; only a JSON `true` makes it last
    // 30 days, the text "true" does not.
    const lasts = remember === true ? { maxAge: REMEMBERED_SECONDS } : {}
    setCookie(context, SESSION_COOKIE, session, { ...OWN_SITE, ...lasts, httpOnly: true })
    return context.json({ success: true, user })
  })
  answers.post("/logout", async (context) => {
    await readProvenBody(context)
    await sessions?.signOut(getCookie(context, SESSION_COOKIE) ?? "")
    // A browser replaces a cookie only under the same name and path, hence `OWN_SITE` again;
    // `maxAge: 0` then expires it.
    setCookie(context, SESSION_COOKIE, "", { ...OWN_SITE, maxAge: 0, httpOnly: true })
    return context.json({ success: true })
  })
  answers.get("/api/auth/user", async ({ req, json }) => {
    const session = await sessionOf(req.raw.headers)
    return session ? json({ success: true, user: session.user }) : json({ success: false, user: null }, 401)
  })
  answers.post("/api/auth/register", async (context) => {
    const { email, password } = await readProvenBody(context)
    if (!sessions)
      throw new Refusal(409, "Cette installation utilise l’identité locale : aucun compte à créer.")
    return context.json({ success: true, user: await sessions.register(text(email).trim(), text(password)) })
  })
  answers.post("/api/auth/resend-verification", async (context) => {
    await readProvenBody(context)
    const session = await sessionOf(context.req.raw.headers)
    if (!sessions || !session) throw new Refusal(401)
    // The address comes from the session, not from the body, so a user can ask for their own mail
    // only.
    await sessions.resendVerification(session.user.email)
    return context.json({ success: true })
  })
  answers.get("/api/directory/browse", async ({ req, json }) => {
    await identifyBrowser(req.raw.headers)
    return json(listDirectory(req.query("path") ?? "", req.query("showFiles") === "true"))
  })

  // An `authorization` header wins over the cookie. Otherwise an open session becomes a Bearer
  // header in fresh headers, and without one the request's own headers go to `identify` as they
  // are.
  async function identifyBrowser(headers: Headers) {
    const session = headers.has("authorization") ? null : await sessionOf(headers)
    return identify(session ? new Headers({ authorization: `Bearer ${session.token}` }) : headers)
  }

  return {
    pages,
    answers,
    identify: identifyBrowser,
    holdLines: (server) =>
      holdLines(server, async (headers) => sessions === null || (await sessionOf(headers)) !== null),
  }
}

/** A page that holds the proof must show it. Without one, the origin of the request, checked before, stands for it. */
async function readProvenBody(context: Context): Promise<Record<string, unknown>> {
  // Unreadable JSON becomes null: a 403 when the proof cookie is there, else an empty body.
  const body = (await context.req.json().catch(() => null)) as Record<string, unknown> | null
  const proof = getCookie(context, PROOF_COOKIE)
  if (proof !== undefined && body?._csrf !== proof) throw new Refusal(403)
  return body ?? {}
}

function cookieIn(headers: Headers, name: string): string | undefined {
  const pairs = (headers.get("cookie") ?? "").split("; ")
  return pairs.find((pair) => pair.startsWith(`${name}=`))?.slice(name.length + 1)
}

/**
 * A field of another type counts as empty, so `.trim()` cannot fail on a number.
 */
function text(value: unknown): string {
  return typeof value === "string" ? value : ""
}
