import { once } from "node:events"
import { type AddressInfo, createServer } from "node:net"

/** A port that the system finds free, and gives to nobody else for a while: two starts at once get two ports. */
export async function portLibre(): Promise<number> {
  const server = createServer().listen(0, "127.0.0.1")
  await once(server, "listening")
  const { port } = server.address() as AddressInfo
  server.close()
  await once(server, "close")
  return port
}
