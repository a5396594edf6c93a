import { appendFileSync, mkdirSync, renameSync, statSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"

const ROTATION_SIZE = 5 * 1024 * 1024

export type LogLevel = "info" | "warn" | "error"

/** The backend's log, on the console and in a file. A line that cannot be written never interrupts what logs it. */
export interface Journal {
  log(level: LogLevel, ...texts: unknown[]): void
  /** Null when no folder can hold it. */
  ouEstLeJournal(): string | null
}

export function createJournal(logsFolder: () => string): Journal {
  // Undefined until the first line of the run, null once the file has failed.
  let file: string | null | undefined

  function ouEstLeJournal(): string | null {
    for (const folder of [logsFolder, tmpdir]) {
      try {
        const path = folder()
        mkdirSync(path, { recursive: true })
        return join(path, "backend.log")
      } catch {
        // The next folder may do.
      }
    }
    return null
  }

  function write(line: string): void {
    if (file === undefined) {
      file = ouEstLeJournal()
      if (file) rotate(file)
    }
    if (!file) return
    try {
      appendFileSync(file, line)
    } catch {
      file = null
    }
  }

  return {
    ouEstLeJournal,
    log(level, ...texts) {
      const text = texts.join(" ")
      try {
        console[level === "error" ? "error" : "log"]("[orvel-backend]", text)
      } catch {
        // The console is closed.
      }
      write(`[${new Date().toISOString()}] [${level}] [orvel-backend] ${text}\n`)
    },
  }
}

function rotate(file: string): void {
  try {
    if (statSync(file).size > ROTATION_SIZE) renameSync(file, `${file}.1`)
  } catch {
    // No log yet, or it stays where it is.
  }
}
