/*
 * Starts the server in a process of its own and returns once its health address answers, with what
 * a test needs to reach it and to stop it. The caller has to call `stop`, or the process and its
 * folder remain.
 */
import { spawn } from "node:child_process"
import { mkdtempSync, rmSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { freePort } from "#shell/testing/layOutBuild.ts"
import { ROOT } from "#tools/build.ts"

export interface DemoBackend {
  port: number
  /** Its user-data folder, removed by `stop`. */
  folder: string
  /**
   * The value that the server received as `ORVEL_SHELL_SECRET`.
   */
  shellSecret: string
  stop(): Promise<void>
}

/** The real local backend on a port and a data folder of its own, filled with the demonstration site unless told not to. */
export async function startDemoBackend(environment: Record<string, string> = {}): Promise<DemoBackend> {
  const port = await freePort()
  const folder = mkdtempSync(join(tmpdir(), "orvel-demo-"))
  const shellSecret = "0".repeat(64)
  const child = spawn(process.execPath, [join(ROOT, "backend/server.ts")], {
    stdio: ["ignore", "ignore", "inherit"],
    env: {
      ...process.env,
      HOSTNAME: "127.0.0.1",
      PORT: String(port),
      ORVEL_BOITE_NOIRE: folder,
      ORVEL_STORAGE_DIR: join(folder, "storage"),
      ORVEL_SHELL_SECRET: shellSecret,
      ALLOWED_ORIGINS: `file://,http://localhost:${port},http://127.0.0.1:${port}`,
      ORVEL_DEMO: "1",
      ...environment,
    },
  })
  // Listened for from the start, so `stop` also returns when the process has ended before it is
  // called.
  const exited = new Promise<void>((resolve) => child.once("exit", () => resolve()))
  const stop = async () => {
    child.kill()
    // The folder is removed after the exit, when the server can no longer write to it.
    await exited
    rmSync(folder, { recursive: true, force: true })
  }
  const deadline = Date.now() + 60_000
  // A refused connection counts as not ready yet, like an answer that is not a success.
  while (
    !(await fetch(`http://127.0.0.1:${port}/api/health`).then(
      (answer) => answer.ok,
      () => false,
    ))
  ) {
    if (child.exitCode !== null || Date.now() > deadline) {
      // Stops first, so that a failed start leaves no folder behind.
      await stop()
      throw new Error("The backend did not start.")
    }
    await new Promise((resolve) => setTimeout(resolve, 30))
  }
  return { port, folder, shellSecret, stop }
}
