import { type ChildProcess, fork } from "node:child_process"
import { fileURLToPath } from "node:url"
import type { Progress } from "./documentReader.ts"
import type { Question, Reply } from "./readerProcess.ts"

interface Call {
  question: Question
  progress?: Progress
  /** How many processes ended while they worked on it. */
  falls: number
  /** Ends the call, whatever its outcome. */
  settle(outcome: { answer: unknown } | { error: unknown }): void
}

const IDLE_MS = 30_000
/** A document that keeps the process silent so long would keep it for ever. */
const SILENCE_MS = 180_000
const MAX_FALLS = 3
const MAX_MEMORY_MIB = 1024

/** Beside the sources as beside the bundle. */
const SCRIPT = fileURLToPath(
  new URL(import.meta.url.endsWith(".ts") ? "./readerProcess.ts" : "./readerProcess.js", import.meta.url),
)

const hosts = new Map<string, ReaderHost>()

export function readerHost(index: string): ReaderHost {
  let host = hosts.get(index)
  if (!host) hosts.set(index, (host = new ReaderHost(index)))
  return host
}

/** Starts the reading process with the first question, and ends it when nobody asks any more. */
class ReaderHost {
  readonly #index: string
  readonly #calls = new Map<number, Call>()
  #reader: ChildProcess | undefined
  #ending: NodeJS.Timeout | undefined
  #silence: NodeJS.Timeout | undefined
  #lastId = 0

  constructor(index: string) {
    this.#index = index
  }

  ask(question: Question, signal: AbortSignal, progress?: Progress): Promise<unknown> {
    signal.throwIfAborted()
    const id = ++this.#lastId
    return new Promise((resolve, reject) => {
      const settle: Call["settle"] = (outcome) => {
        this.#calls.delete(id)
        signal.removeEventListener("abort", leave)
        if ("answer" in outcome) resolve(outcome.answer)
        else reject(outcome.error)
      }
      const leave = () => settle({ error: signal.reason })
      signal.addEventListener("abort", leave)
      this.#calls.set(id, { question, progress, falls: 0, settle })
      this.#send(id, question)
    })
  }

  #send(id: number, question: Question): void {
    clearTimeout(this.#ending)
    this.#reader ??= this.#start()
    this.#silence?.refresh()
    this.#reader.send({ id, ...question })
  }

  #start(): ChildProcess {
    const reader = fork(SCRIPT, [this.#index], {
      execArgv: [`--max-old-space-size=${MAX_MEMORY_MIB}`],
      // It reads files that anyone may have written: the service's keys stay out of it.
      env: { SystemRoot: process.env.SystemRoot },
      serialization: "advanced",
      stdio: ["ignore", "ignore", "inherit", "ipc"],
    })
    this.#silence = setTimeout(() => reader.kill("SIGKILL"), SILENCE_MS).unref()
    reader.unref()
    reader.channel?.unref()
    reader.on("message", (reply: Reply) => this.#receive(reply))
    reader.on("error", (error) => console.error("[documents]", error.message))
    reader.on("exit", () => {
      if (this.#reader === reader) this.#restart()
    })
    return reader
  }

  #receive(reply: Reply): void {
    this.#silence?.refresh()
    if ("isIdle" in reply) {
      if (this.#calls.size === 0) this.#ending = setTimeout(() => this.#end(), IDLE_MS).unref()
      return
    }
    const call = this.#calls.get(reply.id)
    if (!call) return
    if ("progress" in reply) call.progress?.(reply.progress.read, reply.progress.total)
    else call.settle("failure" in reply ? { error: new Error(reply.failure) } : reply)
  }

  #end(): void {
    clearTimeout(this.#silence)
    const reader = this.#reader
    this.#reader = undefined
    reader?.kill()
  }

  /** A document too heavy for the process ended it: it is left out after a few falls, and the questions go on. */
  #restart(): void {
    this.#reader = undefined
    for (const [id, call] of this.#calls) {
      if (++call.falls < MAX_FALLS) this.#send(id, call.question)
      else call.settle({ error: new Error("The documents could not be read.") })
    }
  }
}
