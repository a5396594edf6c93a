/** As a page's own fetch fails, so that every caller recognises a network failure. */
export function networkFailure(): TypeError {
  return new TypeError("Failed to fetch")
}

export interface PatientRefreshOptions {
  fetch: typeof fetch
  /** Resolves when it is worth trying again, or when the signal says to stop waiting. */
  networkBack(signal: AbortSignal): Promise<void>
  /** After this time without an answer, the callers stop waiting; the request goes on. */
  patienceMs: number
}

/**
 * The identity client tries a refresh for half a minute without a network, then refuses the next ones for a whole one.
 * Here a refresh waits for the network instead, while those who need its outcome learn at once that there is none.
 */
export function createPatientRefresh({ fetch: send, networkBack, patienceMs }: PatientRefreshOptions) {
  let outage = newOutage()
  let givenUp = new AbortController()

  async function refresh(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
    const { signal } = givenUp
    while (!signal.aborted) {
      const impatience = setTimeout(() => outage.begin(), patienceMs)
      const answer = await send(input, { ...init, signal }).catch(() => undefined)
      clearTimeout(impatience)
      if (answer && answer.status < 500) {
        outage = newOutage()
        return answer
      }
      outage.begin()
      await networkBack(signal)
    }
    return Response.json({ code: "refresh_token_not_found", msg: "Signed out" }, { status: 400 })
  }

  return {
    fetch: ((input, init) =>
      String(input).includes("grant_type=refresh_token")
        ? refresh(input, init)
        : send(input, init)) as typeof fetch,

    /** The result of something that may need a refresh; a network failure as soon as the refresh has to wait. */
    orOutage: <Result>(result: Promise<Result>): Promise<Result> => Promise.race([result, outage.begun]),

    /** Meanwhile every refresh counts as refused, which ends the session: a sign-out waits for no network. */
    async givingUp<Result>(operation: () => Promise<Result>): Promise<Result> {
      givenUp.abort()
      try {
        return await operation()
      } finally {
        givenUp = new AbortController()
        outage = newOutage()
      }
    },
  }
}

function newOutage() {
  const { promise, reject } = Promise.withResolvers<never>()
  // Nobody may be waiting when it begins.
  promise.catch(() => undefined)
  return { begun: promise, begin: () => reject(networkFailure()) }
}
