/*
 * Runs the demo script in a separate Node process and waits for its end; a failing exit rejects
 * the promise.
 */
import { execFile } from "node:child_process"
import { fileURLToPath } from "node:url"
import { promisify } from "node:util"

/** Beside the sources as beside the bundle. */
const SCRIPT = fileURLToPath(
  new URL(import.meta.url.endsWith(".ts") ? "./demoProcess.ts" : "./demoProcess.js", import.meta.url),
)

export async function runDemoProcess(folder: string, storage: string, now: Date): Promise<void> {
  // Arguments are text, hence the ISO date.
  await promisify(execFile)(process.execPath, [SCRIPT, folder, storage, now.toISOString()])
}
