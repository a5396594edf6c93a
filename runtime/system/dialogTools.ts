/*
 * Picks the dialog tool for a platform: Windows and macOS each have a fixed one, while any other
 * platform gets the first of two programs found in a folder of `PATH`. Finding neither throws.
 */
import { existsSync } from "node:fs"
import { delimiter, join } from "node:path"
import type { DialogTool } from "./dialogs.ts"
import { kdialog, zenity } from "./linuxDialogTools.ts"
import { macDialogTool } from "./macDialogTool.ts"
import { windowsDialogTool } from "./windowsDialogTool.ts"

export function findDialogTool(
  platform: NodeJS.Platform,
  environment: NodeJS.ProcessEnv = process.env,
): DialogTool {
  if (platform === "win32") return windowsDialogTool
  if (platform === "darwin") return macDialogTool
  const isInstalled = (program: string) =>
    (environment.PATH ?? "").split(delimiter).some((folder) => folder && existsSync(join(folder, program)))
  const byPreference: [string, DialogTool][] = [
    ["zenity", zenity],
    ["kdialog", kdialog],
  ]
  // With `KDE` in the desktop's name, in any case, kdialog is tried first and zenity stays as the
  // fallback.
  if (/kde/i.test(environment.XDG_CURRENT_DESKTOP ?? "")) byPreference.reverse()
  const tool = byPreference.find(([program]) => isInstalled(program))?.[1]
  if (!tool) throw new Error("Orvel a besoin de zenity ou de kdialog pour ouvrir les fenêtres de choix.")
  return tool
}
