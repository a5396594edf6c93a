/*
 * Reads a machine identifier synchronously: from a system command's output on macOS and Windows,
 * from a file on every other platform. Command output without the expected entry becomes an empty
 * string, which the exported function turns into an error.
 */
import { execFileSync } from "node:child_process"
import { readFileSync } from "node:fs"

/** The identifier that the operating system gave to this machine when it was installed. */
export function machineIdentifier(): string {
  const identifier = readIdentifier().trim()
  if (!identifier) throw new Error("Identifiant de la machine illisible.")
  return identifier
}

function readIdentifier(): string {
  if (process.platform === "darwin") {
    const description = run("/usr/sbin/ioreg", ["-rd1", "-c", "IOPlatformExpertDevice"])
    return /"IOPlatformUUID" = "([^"]+)"/.exec(description)?.[1] ?? ""
  }
  if (process.platform === "win32") {
    const registry = `${process.env["SystemRoot"] ?? "C:\\Windows"}\\System32\\reg.exe`
    const entry = run(registry, ["query", "HKLM\\SOFTWARE\\Microsoft\\Cryptography", "/v", "MachineGuid"])
    return /REG_SZ\s+(\S+)/.exec(entry)?.[1] ?? ""
  }
  return readFileSync("/etc/machine-id", "utf8")
}

function run(program: string, parameters: string[]): string {
  // A command that fails, or runs for more than 5 seconds, throws.
  return execFileSync(program, parameters, { encoding: "utf8", timeout: 5_000, windowsHide: true })
}
