/*
 * Checks how each dialog tool's output becomes an answer, without starting any program:
 * `answering` puts a fixed result in place of the run, and the dialogs read it through the real
 * tool. The last test plays its answers from a real temporary file instead.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { expect, test } from "vitest"
import { createDialogs, type DialogTool } from "./dialogs.ts"
import { kdialog, zenity } from "./linuxDialogTools.ts"
import { macDialogTool } from "./macDialogTool.ts"
import { queuedDialogs } from "./queuedDialogs.ts"
import { windowsDialogTool } from "./windowsDialogTool.ts"

/** Dialogs whose program prints `output` and ends with `exitCode`. */
function answering(tool: DialogTool, output: string, exitCode = 0) {
  return createDialogs(
    () => tool,
    async () => ({ exitCode, output, errors: "" }),
  )
}

// The same folder is printed with a plain line end, with a slash before it, or with `\r\n`; all
// must come out as the bare path. The second check prints nothing and ends with 1, which must give
// null.
test.each([
  ["zenity", zenity, "/home/a/Lot 3\n"],
  ["kdialog", kdialog, "/home/a/Lot 3\n"],
  ["osascript", macDialogTool, "/home/a/Lot 3/\n"],
  ["PowerShell", windowsDialogTool, "/home/a/Lot 3\r\n"],
] as const)("%s gives the chosen path, and nothing once cancelled", async (_name, tool, output) => {
  const options = { title: "Choisir" }
  expect(await answering(tool, output).selectFolder(options)).toBe("/home/a/Lot 3")
  expect(await answering(tool, "", 1).selectFolder(options)).toBeNull()
})

// After the tool come the printed output, the exit code and the expected index in `buttons`, where
// 1 is the cancel button. Zenity ends with 1 both when closed and for a further button, so only
// the printed label separates them; kdialog prints nothing and is read by its code alone.
test.each([
  ["zenity, main button", zenity, "", 0, 0],
  ["zenity, further button", zenity, "Notes\n", 1, 2],
  ["zenity, closed", zenity, "", 1, 1],
  ["kdialog, further button", kdialog, "", 1, 2],
  ["kdialog, closed", kdialog, "", 2, 1],
  ["osascript, closed", macDialogTool, "", 1, 1],
  ["osascript, further button", macDialogTool, "Notes\n", 0, 2],
  ["PowerShell, closed", windowsDialogTool, "\r\n", 0, 1],
] as const)("a message answers the pressed button: %s", async (_name, tool, output, exitCode, expected) => {
  const buttons = ["Installer", "Plus tard", "Notes"]
  const dialogs = answering(tool, output, exitCode)
  expect(
    await dialogs.messageBox({ title: "Mise à jour", text: "Installer ?", buttons, cancelIndex: 1 }),
  ).toBe(expected)
})

test("answers listed in a file come in order, then every dialog is given up", async () => {
  const folder = mkdtempSync(join(tmpdir(), "orvel-reponses-"))
  const file = join(folder, "reponses.json")
  writeFileSync(file, JSON.stringify(["/tmp/cr.pdf", null]))
  const dialogs = queuedDialogs(file)
  const saving = { title: "Enregistrer", fileName: "cr.pdf" }
  expect(await dialogs.saveFile(saving)).toBe("/tmp/cr.pdf")
  expect(await dialogs.saveFile(saving)).toBeNull()
  // The list is empty by now, so the message falls back to its cancel index.
  expect(await dialogs.messageBox({ title: "", text: "", buttons: ["Oui", "Non"], cancelIndex: 1 })).toBe(1)
  rmSync(folder, { recursive: true })
})
