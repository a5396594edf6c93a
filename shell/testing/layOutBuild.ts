import { mkdirSync, writeFileSync } from "node:fs"
import { createServer } from "node:net"
import { join } from "node:path"

/** Answers its health, logs what a page says with `/log?text=` and ends as asked with `/end?code=1`. */
export const HEALTHY_BACKEND = `
require("node:http").createServer((request, response) => {
  const url = new URL(request.url, "http://x")
  if (url.pathname === "/api/health") return response.end("ok")
  if (url.pathname === "/log") console.log(url.searchParams.get("text"))
  if (url.pathname === "/end") process.exit(Number(url.searchParams.get("code")))
  response.end()
}).listen(process.env.PORT, process.env.HOSTNAME)
`

/** Lays out a packaged application as tiny as can be; answers its resources folder. */
export function layOutBuild(folder: string, backend: string | null = HEALTHY_BACKEND): string {
  const resources = join(folder, "build", "resources")
  const api = join(resources, "api-standalone", "apps", "api")
  mkdirSync(api, { recursive: true })
  if (backend !== null) writeFileSync(join(api, "server.js"), backend)
  mkdirSync(join(folder, "build", "interface"))
  writeFileSync(
    join(folder, "build", "interface", "index.html"),
    "<!doctype html><title>Orvel</title><h1>Projets</h1>",
  )
  return resources
}

export function freePort(): Promise<number> {
  return new Promise((resolve) => {
    const server = createServer().listen(0, "127.0.0.1", () => {
      const address = server.address()
      server.close(() => resolve(typeof address === "object" && address ? address.port : 0))
    })
  })
}
