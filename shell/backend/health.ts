import { get } from "node:http"
import { setTimeout as wait } from "node:timers/promises"

const TRY_LIMIT = 2_000
/** The main window waits for the answer: each pause is felt at every start. */
const PAUSE = 20

/** Resolves once the backend answers that it is ready to serve. */
export async function waitForServer(
  port: number,
  timeoutMs: number,
  signal?: AbortSignal,
  isReady: (status: number) => boolean = (status) => status === 200,
): Promise<void> {
  const start = performance.now()
  while (!isReady(await askHealth(port, signal))) {
    if (performance.now() - start > timeoutMs) throw new Error(`Backend non démarré en ${timeoutMs}ms`)
    await wait(PAUSE, undefined, { signal })
  }
}

/** The status of the answer, 0 without one. */
function askHealth(port: number, signal?: AbortSignal): Promise<number> {
  const limit = AbortSignal.timeout(TRY_LIMIT)
  return new Promise((resolve) => {
    const request = get(
      {
        host: "127.0.0.1",
        port,
        path: "/api/health",
        agent: false,
        signal: signal ? AbortSignal.any([signal, limit]) : limit,
      },
      (response) => {
        resolve(response.statusCode ?? 0)
        response.destroy()
      },
    )
    request.on("error", () => resolve(0))
  })
}
