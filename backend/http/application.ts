import { type Context, Hono, type Next } from "hono"
import type { Identify } from "#backend/identity/identify.ts"
import type { FindRouter } from "./familyRouter.ts"
import { type CallerRules, isAdmitted } from "./origins.ts"
import { explain, Refusal } from "./refusal.ts"

export interface Application {
  callers: CallerRules
  identify: Identify
  findRouter: FindRouter
  /** For pages that a browser shows: the pages themselves, then what only they may ask. */
  web?: { pages: Hono; answers: Hono }
}

/** The whole service: who calls, who answers, and what the page may read of the answer. */
export function createApplication({ callers, identify, findRouter, web }: Application): Hono {
  const application = new Hono()
  application.onError(explain)
  application.get("/api/health", (context) => context.json({ ok: true }))
  if (web) application.route("/", web.pages)
  application.use(async ({ req }, next) => {
    if (!isAdmitted(req.raw.headers, callers)) throw new Refusal(403, NOT_OUR_PAGE, "ORIGINE_REFUSEE")
    await next()
  })
  application.use(shareWithPage)
  if (web) application.route("/", web.answers)
  application.all("*", async ({ req }) => {
    const user = await identify(req.raw.headers)
    const router = await findRouter(req.path)
    return router.fetch(req.raw, user)
  })
  return application
}

const NOT_OUR_PAGE = "Cette page n’est pas une page de Orvel : sa demande est refusée."

/** Lets our page, which has another origin than the service, call it and read its answer. */
async function shareWithPage(context: Context, next: Next): Promise<Response | void> {
  const origin = context.req.header("origin")
  if (origin === undefined) return next()
  const isPreflight = context.req.method === "OPTIONS"
  if (isPreflight) context.res = new Response(null, { status: 204, headers: PREFLIGHT })
  else await next()
  const { headers } = context.res
  const own = [...headers.keys()].filter((name) => name.startsWith("x-orvel-"))
  context.header("access-control-allow-origin", origin)
  context.header("access-control-expose-headers", ["x-has-more", "content-disposition", ...own].join(", "))
  context.header("vary", "origin")
}

const PREFLIGHT = {
  "access-control-allow-headers": "authorization, content-type",
  "access-control-allow-methods": "GET, POST, PUT, PATCH, DELETE",
  "access-control-max-age": "7200",
}
