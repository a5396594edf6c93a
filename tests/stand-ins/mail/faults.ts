import type { HttpBindings } from "@hono/node-server"
import { RESPONSE_ALREADY_SENT } from "@hono/node-server/utils/response"
import type { MiddlewareHandler } from "hono"

/**
 * What can happen to a request: refused with a status; acted upon, but its answer lost on the way (`answer lost`) or cut in
 * the middle (`answer cut`); lost before it arrives; acted upon and never answered (`no answer`); answered late.
 */
export type Fault =
  | { status: number; body?: object }
  | { delay: number }
  | "request lost"
  | "answer lost"
  | "answer cut"
  | "no answer"

export type ProviderContext = { Bindings: HttpBindings }

/** Keeps the requests received, and spoils those it was told to. */
export function faults() {
  const requests: string[] = []
  const planned: { pattern: RegExp; fault: Fault; times: number }[] = []

  const middleware: MiddlewareHandler<ProviderContext> = async (context, next) => {
    const { incoming, outgoing } = context.env
    const request = `${incoming.method} ${decodeURIComponent(incoming.url ?? "")}`
    requests.push(request)
    const plan = planned.find(({ pattern, times }) => times > 0 && pattern.test(request))
    if (!plan) return next()
    plan.times -= 1
    const { fault } = plan

    if (fault === "request lost") {
      incoming.socket.destroy()
      return RESPONSE_ALREADY_SENT
    }
    if (typeof fault === "object" && "status" in fault) {
      return Response.json(fault.body ?? { error: { message: `Status ${fault.status}` } }, fault)
    }
    if (typeof fault === "object") {
      await new Promise((resolve) => setTimeout(resolve, fault.delay))
      return next()
    }
    await next()
    const answer = await context.res.text()
    if (fault === "answer cut") {
      outgoing.writeHead(context.res.status, { "Content-Length": Buffer.byteLength(answer) })
      outgoing.write(answer.slice(0, answer.length / 2), () => incoming.socket.destroy())
    }
    if (fault === "answer lost") incoming.socket.destroy()
    // Without this, the headers of the lost answer would be written after all.
    context.res = undefined
    context.res = RESPONSE_ALREADY_SENT
  }

  return {
    middleware,
    /** Method and address of each request received, in order and readable. */
    requests,
    /** Spoils the next requests whose method and address match. */
    spoil(pattern: RegExp, fault: Fault, times = 1): void {
      planned.push({ pattern, fault, times })
    },
  }
}
