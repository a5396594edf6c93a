/*
 * Runs the built service as a child process on a fixed port and ties this process's exit code to
 * it. The instance lock is taken first, then the port is tested, and only then is the service
 * started and waited for. The build must already be in place, since both the script and its
 * settings are read from there.
 */
import { spawn } from "node:child_process"
import { readFileSync } from "node:fs"
import { join } from "node:path"
import { applicationFolders, thisMachine } from "#runtime/chromium/applicationFolders.ts"
import { takeInstanceLock } from "#runtime/chromium/instanceLock.ts"
import { identityKeys, type CloudConfig } from "#shell/backend/cloudConfig.ts"
import { waitForServer } from "#shell/backend/health.ts"
import { portOccupe } from "#shell/backend/ports.ts"
import { dossierDeDonnees } from "#shell/start-up/userDataFolder.ts"
import { BUILD } from "./build.ts"

/** The port that pages call when no desktop process tells them another. */
const PORT = 3100
const ADDRESS = `http://localhost:${PORT}`
const START_LIMIT_MS = 20_000

/** The same application in a browser: the local service hands out the pages, and no desktop process stands behind them. */
export async function serveWeb(environment: NodeJS.ProcessEnv): Promise<void> {
  const folders = applicationFolders(thisMachine(environment))
  const userData = dossierDeDonnees(folders.userData, folders.applicationData)
  // Two services would work on the same records.
  const isAlone = await takeInstanceLock(userData, () => console.log(`Orvel est déjà ouvert : ${ADDRESS}`))
  // Asked before the port, so that a second start is told that Orvel is open rather than that
  // another program holds the port.
  if (!isAlone) return fail("Orvel est déjà ouvert sur cet ordinateur. Fermez-le, puis recommencez.")
  if (await portOccupe(PORT))
    return fail(`Le port ${PORT} est utilisé par un autre programme. Fermez-le, puis recommencez.`)

  const settings = join(BUILD, "resources/cloud-config.generated.json")
  // Later entries win: a `PORT` or `NODE_ENV` in the caller's environment is replaced by the
  // values below.
  const service = spawn(process.execPath, [join(BUILD, "resources/api-standalone/apps/api/server.js")], {
    stdio: "inherit",
    env: {
      ...environment,
      ...identityKeys(environment, JSON.parse(readFileSync(settings, "utf8")) as CloudConfig),
      NODE_ENV: "production",
      HOSTNAME: "127.0.0.1",
      PORT: String(PORT),
      ORVEL_BOITE_NOIRE: userData,
      ORVEL_STORAGE_DIR: join(userData, "storage"),
      ORVEL_WEB_PAGES: join(BUILD, "interface"),
      ALLOWED_ORIGINS: ADDRESS,
    },
  })
  // Lets the wait below end as soon as the service exits, rather than run to its limit.
  const ended = new AbortController()
  service.once("exit", (code) => {
    // `code` is null when a signal ended the service, which gives 1.
    process.exitCode = code ?? 1
    ended.abort()
  })
  // With a listener, Node no longer ends on these signals by itself: the service gets them, and
  // its exit lets this process finish.
  for (const signal of ["SIGINT", "SIGTERM"] as const) process.on(signal, () => service.kill(signal))
  // Settles once the service answers, while the child keeps the process alive. A failed wait stops
  // the service, and its `exit` listener then sets the code.
  await waitForServer(PORT, START_LIMIT_MS, ended.signal).then(
    () => console.log(`Orvel est ouvert dans le navigateur à l’adresse ${ADDRESS}`),
    () => service.kill(),
  )
}

function fail(reason: string): void {
  console.error(reason)
  process.exitCode = 1
}
