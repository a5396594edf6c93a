/*
 * Runs an HTTP server that answers sign-up, sign-in, token, user and logout calls out of the
 * accounts in memory. A request first gets its CORS headers, then meets a gate that records it and
 * may refuse it, and then its route, which hands the body or the caller's session to `accounts`.
 * An IdentityError thrown on the way becomes a JSON answer in one place. The test holds the same
 * `accounts`, `requests` and `state` as the routes, so what it sets there counts from the next
 * request.
 */
import { randomBytes, randomUUID } from "node:crypto"
import type { AddressInfo } from "node:net"
import { serve } from "@hono/node-server"
import { Hono } from "hono"
import { cors } from "hono/cors"
import { createAccounts, IdentityError } from "./accounts.ts"

export type IdentityService = Awaited<ReturnType<typeof startIdentityService>>

/**
 * Speaks what the client of the hosted identity service calls, on a loopback port, with the hosted web application's
 * `POST /onboarding` at the same address. Codes are read from `accounts` instead of an e-mail.
 */
export async function startIdentityService({
  port = 0,
  anonymousToken = randomBytes(24).toString("base64url"),
} = {}) {
  const accounts = createAccounts()
  const requests: string[] = []
  const state = {
    /** Answered to every request instead of its own answer, when set. */
    failure: undefined as number | undefined,
    onboardingFailure: undefined as number | undefined,
  }

  const app = new Hono()
  // Stands before the gate, so that a refusal carries the CORS headers too. A preflight is
  // answered here and goes no further, so it does not appear in `requests`.
  app.use(cors({ origin: "*", allowMethods: ["GET", "POST", "PUT"] }))
  app.use(async (context, next) => {
    requests.push(`${context.req.method} ${context.req.path}`)
    // Comes before the key check and covers `/onboarding` too. The request is already recorded by
    // then, so failed attempts can be counted.
    if (state.failure) return context.json({ msg: "Service down" }, state.failure as 503)
    const known = context.req.header("apikey") === anonymousToken || context.req.path === "/onboarding"
    return known ? next() : context.json({ message: "No API key found in request" }, 401)
  })
  app.onError((error, context) => {
    if (!(error instanceof IdentityError)) throw error
    const { status, code, message } = error
    return context.json({ code: status, error_code: code, msg: message }, status as 400)
  })

  const session = (context: { req: { header(name: string): string | undefined } }) =>
    accounts.sessionOf(context.req.header("authorization"))

  app.post("/auth/v1/signup", async (context) => context.json(accounts.signUp(await context.req.json())))
  app.post("/auth/v1/token", async (context) => {
    const body = await context.req.json<{ email: string; password: string; refresh_token: string }>()
    return context.json(
      context.req.query("grant_type") === "refresh_token"
        ? accounts.refresh(body.refresh_token)
        : accounts.signIn(body.email, body.password),
    )
  })
  app.post("/auth/v1/verify", async (context) => context.json(accounts.verify(await context.req.json())))
  app.post("/auth/v1/resend", async (context) => {
    accounts.sendCode((await context.req.json<{ email: string }>()).email, "signup")
    return context.json({})
  })
  app.post("/auth/v1/recover", async (context) => {
    accounts.sendCode((await context.req.json<{ email: string }>()).email, "recovery")
    return context.json({})
  })
  app.get("/auth/v1/user", (context) => context.json(accounts.user(session(context).account)))
  app.put("/auth/v1/user", async (context) => {
    const { password } = await context.req.json<{ password: string }>()
    return context.json(accounts.changePassword(session(context).account, password))
  })
  app.post("/auth/v1/logout", (context) => {
    accounts.close(session(context))
    return context.body(null, 204)
  })

  app.post("/rest/v1/rpc/orvel_mark_signup_login", (context) => {
    // Called for its check alone: an IdentityError from the lookup becomes the answer.
    session(context)
    return context.json(null)
  })
  app.post("/rest/v1/rpc/orvel_start_signup_attribution", (context) => {
    session(context)
    return context.json(randomBytes(32).toString("hex"))
  })
  app.post("/onboarding", (context) => {
    if (state.onboardingFailure) return context.json({}, state.onboardingFailure as 503)
    // The first call gives the account a random tenant; later calls keep it.
    session(context).account.tenantId ??= randomUUID()
    return context.json({ ok: true })
  })

  const server = serve({ fetch: app.fetch, hostname: "127.0.0.1", port })
  // With port 0 the system picks a free port, known only once the server listens; the address
  // below needs it.
  await new Promise((resolve) => server.once("listening", resolve))
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`

  return {
    url,
    anonymousToken,
    accounts,
    /** Method and path of each request received, in order. */
    requests,
    state,
    stop: () =>
      new Promise<void>((resolve) => {
        // The callback waits until open connections have ended, and kept-alive ones could hold it
        // up, so they are closed by force next.
        server.close(() => resolve())
        if ("closeAllConnections" in server) server.closeAllConnections()
      }),
  }
}
