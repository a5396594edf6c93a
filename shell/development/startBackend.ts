import { type ChildProcess, spawn } from "node:child_process"
import { closeSync, openSync } from "node:fs"
import { join } from "node:path"

/** Runs the backend from its sources, and again whenever one of them changes. */
export function startBackend(root: string, logFile: string, env: NodeJS.ProcessEnv): ChildProcess {
  const log = openSync(logFile, "a", 0o600)
  const server = spawn(
    process.execPath,
    ["--watch", "--watch-preserve-output", join(root, "backend", "server.ts")],
    { cwd: root, env, stdio: ["ignore", log, log] },
  )
  closeSync(log)
  return server
}
