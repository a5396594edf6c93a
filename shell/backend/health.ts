import { get } from "node:http"
import { setTimeout as wait } from "node:timers/promises"

const TRY_LIMIT = 2_000
/** The main window waits for the answer: each pause is felt at every start. */
const PAUSE = 100

/** Resolves once the backend answers that it is ready to serve. */
export async function waitForServer(port: number, timeoutMs: number, signal?: AbortSignal): Promise<void> {
  const start = performance.now()
  while (!(await isHealthy(port, signal))) {
    if (performance.now() - start > timeoutMs) throw new Error(`Backend non démarré en ${timeoutMs}ms`)
    await wait(PAUSE, undefined, { signal })
  }
}

function isHealthy(port: number, signal?: AbortSignal): Promise<boolean> {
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
        resolve(response.statusCode === 200)
        response.destroy()
      },
    )
    request.on("error", () => resolve(false))
  })
}
