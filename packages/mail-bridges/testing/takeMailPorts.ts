import { once } from "node:events"
import { createServer } from "node:net"
import { onTestFinished, vi } from "vitest"

/** Held by the test whose turn it is. */
const TURN_PORT = 4850

/** The bridges' ports are the same for every application on this machine: test runs that go on at once take turns. */
export async function takeMailPorts(): Promise<void> {
  const turn = await vi.waitFor(
    async () => {
      const server = createServer().listen(TURN_PORT, "127.0.0.1")
      await once(server, "listening")
      return server
    },
    { timeout: 120_000 },
  )
  onTestFinished(() => void turn.close())
}
