import { createHash, randomBytes } from "node:crypto"
import { mkdirSync, renameSync, rmSync } from "node:fs"
import { connect, createServer } from "node:net"
import { tmpdir } from "node:os"
import { join } from "node:path"

/** Systems refuse longer socket paths, and a dead socket is moved aside under a longer name. */
const LONGEST_SOCKET_PATH = 90
const ATTEMPTS = 5

/**
 * One running application for each data folder. The lock is a socket that the first instance listens to: it dies with
 * its process, and another instance announces itself by connecting to it.
 */
export async function takeInstanceLock(folder: string, onOtherInstance: () => void): Promise<boolean> {
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  const address = lockAddress(folder, process.platform)
  for (let attempt = 0; attempt < ATTEMPTS; attempt += 1) {
    if (await listen(address, onOtherInstance)) return true
    if (await isAnswering(address)) return false
    await removeDeadSocket(address)
  }
  return false
}

export function lockAddress(folder: string, platform: NodeJS.Platform): string {
  const fingerprint = createHash("sha256").update(folder).digest("hex").slice(0, 24)
  if (platform === "win32") return `\\\\.\\pipe\\orvel-${fingerprint}`
  const path = join(folder, "instance.sock")
  return Buffer.byteLength(path) <= LONGEST_SOCKET_PATH ? path : join(tmpdir(), `orvel-${fingerprint}.sock`)
}

function listen(address: string, onConnection: () => void): Promise<boolean> {
  return new Promise((resolve) => {
    const server = createServer((socket) => {
      socket.on("error", () => {})
      socket.destroy()
      onConnection()
    })
    // A folder that takes no socket at all can't be locked: better to open than never to.
    server.on("error", (error: NodeJS.ErrnoException) => resolve(error.code !== "EADDRINUSE"))
    server.listen(address, () => resolve(true))
    server.unref()
  })
}

function isAnswering(address: string): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(address)
    socket.on("connect", () => {
      socket.destroy()
      resolve(true)
    })
    socket.on("error", () => resolve(false))
  })
}

/** Moved aside first: another instance may have taken the address since we found it dead. */
async function removeDeadSocket(address: string): Promise<void> {
  const aside = `${address}.${randomBytes(4).toString("hex")}`
  try {
    renameSync(address, aside)
    if (await isAnswering(aside)) renameSync(aside, address)
    else rmSync(aside, { force: true })
  } catch {
    // Another instance removed it before us.
  }
}
