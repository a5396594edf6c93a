import { spawnSync } from "node:child_process"
import { accessSync, constants } from "node:fs"
import { delimiter, join } from "node:path"

/** Whether one of these programs stands on PATH. */
export function findProgram(names: string[]): string | undefined {
  for (const folder of (process.env.PATH ?? "").split(delimiter))
    for (const name of names) {
      const path = join(folder, name)
      try {
        accessSync(path, constants.X_OK)
        return path
      } catch {
        // Not in this folder.
      }
    }
  return undefined
}

/** Debian and Ubuntu packages, installed only by a user who may. Answers whether they are there. */
export function installDebianPackages(packages: string[]): boolean {
  const apt = findProgram(["apt-get"])
  if (!apt || process.getuid?.() !== 0) return false
  console.error(`Installation de ${packages.join(", ")}…`)
  const options = {
    stdio: ["ignore", "ignore", "inherit"] as const,
    env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
  }
  spawnSync(apt, ["update", "-qq"], { ...options, stdio: "ignore" })
  return spawnSync(apt, ["install", "-y", "-qq", ...packages], { ...options, stdio: "ignore" }).status === 0
}
