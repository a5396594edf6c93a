import { spawn } from "node:child_process"
import { existsSync } from "node:fs"
import { join } from "node:path"
import type { DesktopApplication } from "#runtime/desktopRuntime.ts"
import type { Journal } from "./journal.ts"

/**
 * The outside programs that the backend uses, by their full paths: an application started from the desktop doesn't
 * inherit the terminal's search path.
 */
export interface HelperPrograms {
  officecli: string | null
  python: string | null
  pythonPlans: string | null
}

interface Machine {
  application: Pick<DesktopApplication, "platform" | "folder">
  inherited: NodeJS.ProcessEnv
}

export async function findHelperPrograms(
  machine: Machine,
  { log }: Pick<Journal, "log">,
): Promise<HelperPrograms> {
  const officecli = resolveOfficecli(machine)
  if (officecli) log("info", `officecli : ${officecli}`)
  else {
    log(
      "error",
      "officecli INTROUVABLE — l'édition des fichiers existants sera dégradée (l'agent régénérera les documents au lieu de les modifier)",
    )
  }
  const python = await resolvePython3(machine)
  if (python) log("info", `python3 : ${python}`)
  else {
    log(
      "error",
      "python3 INTROUVABLE — la validation pré-vol du code Python ne tournera pas (les pièges openpyxl passeront jusqu'au livrable)",
    )
  }
  return { officecli, python, pythonPlans: await resolvePythonPlans(machine, python) }
}

/** The office-document tool; an operator's own choice wins untested. */
export function resolveOfficecli({ application, inherited }: Machine): string | null {
  if (inherited.OFFICECLI_BIN) return inherited.OFFICECLI_BIN
  const home = application.folder("home")
  const candidates = [
    join(application.folder("resources"), application.platform === "win32" ? "officecli.exe" : "officecli"),
    join(home, ".local/bin/officecli"),
    "/usr/local/bin/officecli",
    "/opt/homebrew/bin/officecli",
    join(home, "AppData/Local/officecli/officecli.exe"),
    String.raw`C:\Program Files\officecli\officecli.exe`,
  ]
  return candidates.find((path) => existsSync(path)) ?? null
}

export async function resolvePython3(machine: Machine): Promise<string | null> {
  if (machine.inherited.ORVEL_PYTHON_BIN) return machine.inherited.ORVEL_PYTHON_BIN
  const candidates =
    machine.application.platform === "win32" ? ["python3.exe", "python.exe", "py.exe"] : unixPythons(machine)
  return firstThatRuns(candidates, "print(1)", 3_000)
}

/** The interpreter that has what the analysis of plans needs. */
export async function resolvePythonPlans(machine: Machine, python: string | null): Promise<string | null> {
  if (machine.inherited.ORVEL_PYTHON_PLANS_BIN) return machine.inherited.ORVEL_PYTHON_PLANS_BIN
  const candidates = new Set([...(python ? [python] : []), ...unixPythons(machine)])
  return firstThatRuns([...candidates], "import pdfplumber, numpy", 8_000)
}

/** The system's own comes last: it may be no more than an offer to install one. */
function unixPythons({ application }: Machine): string[] {
  return [
    "/opt/homebrew/bin/python3",
    "/usr/local/bin/python3",
    join(application.folder("home"), ".pyenv/shims/python3"),
    "/Library/Frameworks/Python.framework/Versions/Current/bin/python3",
    "/usr/bin/python3",
  ]
}

/** One after the other: macOS offers its developer tools to whoever starts the system's own interpreter without them. */
async function firstThatRuns(candidates: string[], code: string, limit: number): Promise<string | null> {
  for (const path of candidates) if (await runs(path, code, limit)) return path
  return null
}

function runs(path: string, code: string, limit: number): Promise<boolean> {
  return new Promise((resolve) => {
    const trial = spawn(path, ["-c", code], {
      stdio: "ignore",
      timeout: limit,
      killSignal: "SIGKILL",
      windowsHide: true,
    })
    trial.once("error", () => resolve(false))
    trial.once("exit", (status) => resolve(status === 0))
  })
}
