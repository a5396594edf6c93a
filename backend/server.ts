/** The local service: one process beside the desktop process, configured by its environment alone. */
import type { Server } from "node:http"
import { serve } from "@hono/node-server"
import { families } from "./families.ts"
import { startService } from "./startService.ts"

const { env: environment } = process

// What it writes is the user's alone.
process.umask(0o077)

try {
  const port = Number(environment.PORT) || 3100
  const { answer, warmUp, holdLines, close } = await startService({
    families,
    port,
    environment,
    now: () => new Date(),
    fetch,
  })
  const hostname = environment.HOSTNAME || "127.0.0.1"
  // Connections are left for the pages to close: a write could meet a connection that closes at that moment.
  const serverOptions = { keepAliveTimeout: 0 }
  const server = serve({ fetch: answer, port, hostname, serverOptions }, warmUp)
  server.on("error", fail)
  holdLines(server as Server)
  process.on("SIGTERM", () => {
    const end = () => {
      close()
      process.exit(0)
    }
    server.close(end)
    // A page may be reading a stream that has no end of its own.
    setTimeout(end, 1_000)
  })
} catch (error) {
  fail(error)
}

process.on("unhandledRejection", (error) => console.error("[service]", error))

/** The desktop process shows this line to the user's support. */
function fail(error: unknown): never {
  console.error(`Failed to start server: ${error instanceof Error ? error.message : error}`)
  process.exit(1)
}
