import { spawn } from "node:child_process"
import { join } from "node:path"
import { homedir, tmpdir } from "node:os"
import { applicationFolders } from "#runtime/chromium/applicationFolders.ts"
import { BUILD } from "./build.ts"

/** The port that pages call when no desktop process tells them another. */
const PORT = 3100

/** The same application in a browser: the local service hands out the pages, and no desktop process stands behind them. */
export function serveWeb(environment: NodeJS.ProcessEnv): void {
  const address = `http://localhost:${PORT}`
  const { userData } = applicationFolders({
    platform: process.platform,
    environment,
    home: homedir(),
    temporary: tmpdir(),
  })
  const service = spawn(process.execPath, [join(BUILD, "resources/api-standalone/apps/api/server.js")], {
    stdio: "inherit",
    env: {
      ...environment,
      HOSTNAME: "127.0.0.1",
      PORT: String(PORT),
      ORVEL_BOITE_NOIRE: userData,
      ORVEL_STORAGE_DIR: join(userData, "storage"),
      ORVEL_WEB_PAGES: join(BUILD, "interface"),
      ALLOWED_ORIGINS: `${address},http://127.0.0.1:${PORT}`,
    },
  })
  console.log(`Orvel est ouvert dans le navigateur à l’adresse ${address}`)
  for (const signal of ["SIGINT", "SIGTERM"] as const) process.on(signal, () => service.kill(signal))
  service.once("exit", (code) => (process.exitCode = code ?? 1))
}
