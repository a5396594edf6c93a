import { type ChildProcess, spawn } from "node:child_process"

/** Its input closes when this process ends; until then nothing but a forced end stops it. */
const KEEPER = 'trap "" HUP INT TERM; read -r _; kill -9 "$0"'

/**
 * Ends a child when this process ends, however it does: killed, it can't end anything itself. On Windows the system sees
 * to it; elsewhere a small shell stands by.
 */
export function endTogether(child: ChildProcess): void {
  if (process.platform === "win32" || !child.pid) return
  const keeper = spawn("/bin/sh", ["-c", KEEPER, String(child.pid)], { stdio: ["pipe", "ignore", "ignore"] })
  keeper.on("error", (error) => console.error("[apercu] processus sans gardien :", error))
  child.once("exit", () => keeper.kill("SIGKILL"))
}
