import { connect } from "node:net"

/**
 * Whether something listens on a port, asked by a connection and never by its service: a frozen server accepts
 * connections and answers nothing.
 */
export function portOccupe(port: number, timeoutMs = 800, host = "127.0.0.1"): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect({ port, host, timeout: timeoutMs })
    function settle(taken: boolean): void {
      socket.destroy()
      resolve(taken)
    }
    socket.once("connect", () => settle(true))
    socket.once("timeout", () => settle(false))
    socket.once("error", (error: NodeJS.ErrnoException) => settle(error.code !== "ECONNREFUSED"))
  })
}

/** The first free port from `prefere` on, 0 when there is none. */
export async function choisirPort(options: {
  prefere: number
  essais?: number
  occupe?: (port: number) => Promise<boolean>
}): Promise<number> {
  const { prefere, essais = 20, occupe = portOccupe } = options
  for (let port = prefere; port < prefere + essais && port <= 65_535; port += 1) {
    if (!(await occupe(port))) return port
  }
  return 0
}
