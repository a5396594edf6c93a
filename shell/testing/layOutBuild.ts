import { randomInt } from "node:crypto"
import { mkdirSync, writeFileSync } from "node:fs"
import { join } from "node:path"
import { choisirPort } from "#shell/backend/ports.ts"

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

/** Below the ports that the system gives to whoever asks for any: one of them would be gone before the backend starts. */
export function freePort(): Promise<number> {
  return choisirPort({ prefere: randomInt(10_000, 30_000) })
}
