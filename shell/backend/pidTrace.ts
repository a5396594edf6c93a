import { readFileSync, rmSync, statSync, writeFileSync } from "node:fs"
import { setTimeout as wait } from "node:timers/promises"
import { isProcessAlive } from "#runtime/browser/isProcessAlive.ts"

/**
 * The trace of the backend's process number, by which the next run finds a backend that this one left behind. It is
 * erased only once the backend is dead: nothing could find the orphan again.
 */

const POLLING = 100
const KILL_LIMIT = 2_000
/** Systems tell when a process started to the second; ours starts just before its trace is written. */
const START_PRECISION = 2_000

/** The recorded number, 0 for none. */
export function lirePid(path: string): number {
  try {
    const text = readFileSync(path, "utf8").trim()
    return /^\d+$/.test(text) ? Number(text) : 0
  } catch {
    return 0
  }
}

export function noterPid(path: string, pid: number): void {
  writeFileSync(path, String(pid))
}

export function oublierPidSiMort(path: string): boolean {
  return !estVivant(lirePid(path)) && erase(path)
}

function erase(path: string): boolean {
  try {
    rmSync(path, { force: true })
    return true
  } catch {
    return false
  }
}

export function estVivant(pid: number): boolean {
  return Number.isInteger(pid) && pid > 0 && isProcessAlive(pid)
}

/** Stops the backend that an earlier run left behind. */
export async function faucherOrphelin(options: {
  cheminPid: string
  log: (text: string) => void
  delaiMs?: number
}): Promise<{ tue: boolean; pid: number }> {
  const { cheminPid, log, delaiMs = 5_000 } = options
  const pid = lirePid(cheminPid)
  if (!estVivant(pid) || !(await startedBeforeItsTrace(pid, cheminPid))) {
    erase(cheminPid)
    return { tue: false, pid: 0 }
  }

  log(`backend orphelin détecté (pid ${pid}) — arrêt avant redémarrage`)
  signal(pid, "SIGTERM")
  if (!(await diesWithin(pid, delaiMs))) {
    log(`le backend orphelin (pid ${pid}) ignore l'arrêt — terminaison forcée`)
    signal(pid, "SIGKILL")
    await diesWithin(pid, KILL_LIMIT)
  }
  return { tue: oublierPidSiMort(cheminPid), pid }
}

/** Numbers are reused: a process that started after the trace was written is a stranger, which nothing may stop. */
async function startedBeforeItsTrace(pid: number, path: string): Promise<boolean> {
  try {
    const { default: pidusage } = await import("pidusage")
    const { timestamp, elapsed } = await pidusage(pid)
    return timestamp - elapsed <= statSync(path).mtimeMs + START_PRECISION
  } catch {
    return false
  }
}

async function diesWithin(pid: number, limit: number): Promise<boolean> {
  const start = performance.now()
  while (estVivant(pid)) {
    if (performance.now() - start > limit) return false
    await wait(POLLING)
  }
  return true
}

function signal(pid: number, name: NodeJS.Signals): void {
  try {
    process.kill(pid, name)
  } catch {
    // It has just gone, or belongs to another user.
  }
}
