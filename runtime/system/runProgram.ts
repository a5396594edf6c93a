import { execFile } from "node:child_process"

export interface ProgramCall {
  program: string
  arguments: string[]
  /** Texts that a script reads from its environment: nothing of theirs is ever read as a command. */
  texts?: Record<string, string>
}

export interface ProgramResult {
  exitCode: number
  output: string
  errors: string
}

/** Runs a program of the system to its end. Throws when it can't be started. */
export function runProgram(call: ProgramCall): Promise<ProgramResult> {
  return new Promise((resolve, reject) => {
    const env = { ...process.env, ...call.texts }
    const child = execFile(
      call.program,
      call.arguments,
      { env, windowsHide: true },
      (error, output, errors) => {
        process.off("exit", end)
        if (error && typeof error.code !== "number") reject(error)
        else resolve({ exitCode: Number(error?.code ?? 0), output, errors })
      },
    )
    // A dialog doesn't outlive the application that asked.
    const end = () => void child.kill()
    process.once("exit", end)
  })
}

/** A PowerShell script; `texts` reach it as `$env:NAME`. */
export function powerShell(script: string, texts: Record<string, string>): ProgramCall {
  const prepared = `$ErrorActionPreference = "Stop"; [Console]::OutputEncoding = [Text.Encoding]::UTF8; ${script}`
  return {
    program: "powershell.exe",
    arguments: ["-NoProfile", "-STA", "-NonInteractive", "-Command", prepared],
    texts,
  }
}
