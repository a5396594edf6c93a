import type { MailEnvironment } from "./provider.ts"

export interface HttpAnswer {
  readonly ok: boolean
  readonly status: number
  readonly text: string
}

/** One request whose time limit also covers the reading of the answer; past it, the request is given up. */
export async function timedRequest(
  { fetch, clock }: Pick<MailEnvironment, "fetch" | "clock">,
  address: string | URL,
  { limit, signal, ...init }: Omit<RequestInit, "signal"> & { limit: number; signal?: AbortSignal },
): Promise<HttpAnswer> {
  const late = new AbortController()
  const stopWaiting = clock.after(limit, () =>
    late.abort(new Error(`Pas de réponse de ${new URL(address).host} en ${limit / 1000} s.`)),
  )
  try {
    const answer = await fetch(address, {
      ...init,
      signal: signal ? AbortSignal.any([signal, late.signal]) : late.signal,
    })
    return { ok: answer.ok, status: answer.status, text: await answer.text() }
  } finally {
    stopWaiting()
  }
}
