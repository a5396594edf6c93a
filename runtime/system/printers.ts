import { powerShell, runProgram, type ProgramCall } from "./runProgram.ts"

/** The names of this machine's printers; none when the system can't tell. */
export async function listPrinters(platform: NodeJS.Platform): Promise<string[]> {
  const call: ProgramCall =
    platform === "win32"
      ? powerShell("Get-CimInstance Win32_Printer | ForEach-Object Name", {})
      : { program: "lpstat", arguments: ["-e"] }
  try {
    const { exitCode, output } = await runProgram(call)
    return exitCode === 0 ? output.split(/\r?\n/).filter(Boolean) : []
  } catch {
    return []
  }
}
