#!/usr/bin/env node
/**
 * Plays the office-document tool's `watch <file> --port <port>`: serves the file's bytes as a page, and still those of
 * the file that it opened when another has taken its place.
 */
import { createHash } from "node:crypto"
import { createReadStream, existsSync, openSync } from "node:fs"
import { createServer } from "node:http"
import { createServer as createSocket } from "node:net"

const [path = "", , port] = process.argv.slice(3)

function refuse(reason: string): never {
  console.error(`Error: ${reason}`)
  process.exit(1)
}

function serve(): void {
  const fd = openSync(path, "r")
  createServer((_request, response) => {
    response.setHeader("content-type", "text/html; charset=utf-8")
    createReadStream("", { fd, start: 0, autoClose: false }).pipe(response)
  })
    .on("error", () => refuse("Address already in use"))
    .listen(Number(port), "127.0.0.1", () => console.log(`Watch: http://localhost:${port}`))
}

// Its path stays taken for a while after it is asked to end.
process.on("SIGTERM", () => setTimeout(() => process.exit(), 150))

if (existsSync(path)) {
  // A name that the system frees when the process ends, whatever the way. Linux only.
  const lock = `\0officecli-${createHash("sha256").update(path).digest("hex")}`
  createSocket()
    .on("error", () => refuse(`${path} is already being watched`))
    .listen(lock, serve)
} else {
  // Without a file the tool waits for ever.
  setInterval(() => {}, 60_000)
}
