import { spawn } from "node:child_process"
import type { Readable, Writable } from "node:stream"
import { connectProtocol, type ProtocolConnection } from "./protocolConnection.ts"

export interface BrowserOptions {
  executable: string
  /** The folder that belongs to this browser alone: one running browser a folder. */
  profile: string
  headless: boolean
  switches?: string[]
}

export interface BrowserEnd {
  /** `clean-exit`, or what ended it: a signal's name, `crashed`, `launch-failed`. */
  reason: string
  exitCode?: number
}

export interface RunningBrowser {
  readonly connection: ProtocolConnection
  readonly ended: Promise<BrowserEnd>
  /** Asks it to end, and makes it end when it doesn't answer. */
  close(): Promise<void>
}

/** Nothing of the browser's own life: no welcome page, no updates, no account, no word to its maker. */
const QUIET_SWITCHES = [
  "--no-first-run",
  "--no-default-browser-check",
  "--disable-background-networking",
  "--disable-component-update",
  "--disable-default-apps",
  "--disable-sync",
  "--disable-quic",
  "--disable-features=Translate,MediaRouter,OptimizationHints,AutofillServerCommunication",
  "--hide-crash-restore-bubble",
  // The browser has no secret to keep: it must not ask for the user's keychain.
  "--password-store=basic",
  "--use-mock-keychain",
]

/** The sandbox refuses to run for the administrator; `--test-type` takes away the warning bar about it. */
export function sandboxSwitches(): string[] {
  return process.getuid?.() === 0 ? ["--no-sandbox", "--test-type"] : []
}

const CLOSING_PATIENCE_MS = 3000

/** Starts a browser without a window. Its pipe closes when this process dies, whatever the way, and it ends then. */
export function launchBrowser(options: BrowserOptions): RunningBrowser {
  const child = spawn(
    options.executable,
    [
      "--remote-debugging-pipe",
      `--user-data-dir=${options.profile}`,
      "--no-startup-window",
      ...(options.headless ? ["--headless=new", "--screen-info={1600x1000}"] : []),
      ...QUIET_SWITCHES,
      ...sandboxSwitches(),
      ...(options.switches ?? []),
    ],
    {
      stdio: ["ignore", "ignore", "ignore", "pipe", "pipe"],
      env: { ...process.env, ...readableNames(process.env), LANGUAGE: "fr", GOOGLE_API_KEY: "no" },
    },
  )
  const ended = new Promise<BrowserEnd>((resolve) => {
    child.on("error", () => resolve({ reason: "launch-failed" }))
    child.on("exit", (exitCode, signal) => resolve(describeEnd(exitCode, signal)))
  })
  const connection = connectProtocol(child.stdio[3] as Writable, child.stdio[4] as Readable)
  return {
    connection,
    ended,
    async close() {
      connection.tell("Browser.close")
      const impatience = setTimeout(() => child.kill("SIGKILL"), CLOSING_PATIENCE_MS)
      await ended
      clearTimeout(impatience)
    },
  }
}

/** A session that names no language reads names as plain ASCII: the browser would not find « Orvel démonstration ». */
function readableNames({ LC_ALL, LC_CTYPE, LANG }: NodeJS.ProcessEnv): NodeJS.ProcessEnv {
  return /utf-?8/i.test(LC_ALL || LC_CTYPE || LANG || "") ? {} : { LC_ALL: "C.UTF-8" }
}

function describeEnd(exitCode: number | null, signal: NodeJS.Signals | null): BrowserEnd {
  if (signal) return { reason: signal }
  if (exitCode) return { reason: "crashed", exitCode }
  return { reason: "clean-exit", exitCode: 0 }
}
