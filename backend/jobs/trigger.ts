import { type Call, post, type Route } from "#backend/http/route.ts"

/** A call that every window repeats at each focus: answered at once, while one run at most does the work. */
export function trigger(path: string, name: string, work: (call: Call) => Promise<unknown>): Route {
  return post(path, {
    project: null,
    answer: (call) => ({ demarre: call.jobs.start({ tenant: call.user.tenant, name }, () => work(call)) }),
  })
}
