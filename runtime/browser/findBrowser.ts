/*
 * Looks for an executable by building candidate paths and asking `exists` about them in order of
 * preference. A path named by the environment skips the search but must exist; otherwise the first
 * existing candidate wins, and finding none throws. Paths are joined by the rules of the platform
 * that was passed in, not of the one that runs the code.
 */
import { existsSync } from "node:fs"
import { posix, win32 } from "node:path"

const PROGRAMS = [
  "google-chrome-stable",
  "google-chrome",
  "chromium",
  "chromium-browser",
  "microsoft-edge-stable",
  "microsoft-edge",
]

const MAC_APPLICATIONS = ["Google Chrome", "Microsoft Edge", "Chromium"]

const WINDOWS_PLACES = [
  "Google\\Chrome\\Application\\chrome.exe",
  "Microsoft\\Edge\\Application\\msedge.exe",
  "Chromium\\Application\\chrome.exe",
]

/** The browser that shows the windows: the one that `ORVEL_BROWSER` names, else the first found on this machine. */
export function findBrowser(
  environment: NodeJS.ProcessEnv = process.env,
  platform: NodeJS.Platform = process.platform,
  exists: (path: string) => boolean = existsSync,
): string {
  const chosen = environment.ORVEL_BROWSER
  if (chosen && !exists(chosen))
    throw new Error(`Le navigateur indiqué par ORVEL_BROWSER est introuvable : ${chosen}`)
  const found = chosen || usualPlaces(environment, platform).find(exists)
  if (!found) {
    throw new Error(
      "Orvel a besoin de Chrome, de Chromium ou d’Edge : installez l’un d’eux, ou indiquez son emplacement dans ORVEL_BROWSER.",
    )
  }
  return found
}

function usualPlaces(environment: NodeJS.ProcessEnv, platform: NodeJS.Platform): string[] {
  if (platform === "win32") {
    const roots = [environment.ProgramFiles, environment["ProgramFiles(x86)"], environment.LOCALAPPDATA]
    // All roots are tried for one browser before the next browser, so Chrome under LOCALAPPDATA
    // comes before Edge under ProgramFiles. Unset roots are skipped.
    return WINDOWS_PLACES.flatMap((place) => roots.flatMap((root) => (root ? [win32.join(root, place)] : [])))
  }
  const folders = (environment.PATH ?? "").split(posix.delimiter).filter(Boolean)
  // The order of programs outranks the order of PATH: with `/a:/b`, `/b/google-chrome` comes
  // before `/a/chromium`.
  const onPath = PROGRAMS.flatMap((program) => folders.map((folder) => posix.join(folder, program)))
  if (platform !== "darwin") return onPath
  const roots = ["/Applications", posix.join(environment.HOME ?? "/", "Applications")]
  const applications = MAC_APPLICATIONS.flatMap((name) =>
    roots.map((root) => posix.join(root, `${name}.app/Contents/MacOS/${name}`)),
  )
  return [...applications, ...onPath]
}
