/*
 * Checks reading a document and opening it with the system, on real files in a temporary folder.
 * Both operations receive a path that the guard has already resolved, so names and file types are
 * judged on the target of a link. The simulated system records what it was asked to open, which
 * lets a test prove that a refused file never reached it. The final table tries the rule for
 * executable files on names and modes alone.
 */
import { chmodSync, mkdirSync, realpathSync, symlinkSync, truncateSync, writeFileSync } from "node:fs"
import { join } from "node:path"
import { expect, it } from "vitest"
import { createFakeRuntime } from "#runtime/testing/fakeRuntime.ts"
import { temporaryFolder } from "#shell/testing/temporaryFolder.ts"
import { reel } from "../realPath.ts"
import { lireDocument, ouvrirDansApplication } from "./documents.ts"
import { isExecutable } from "./executableFiles.ts"

/**
 * Resolves links as the real guard does, but refuses no existing path.
 */
const guard = (_projectId: unknown, path: unknown) => reel(path as string)

function openFolder() {
  const folder = realpathSync(temporaryFolder())
  const runtime = createFakeRuntime()
  const at = (name: string) => ({ projectId: "p", filePath: join(folder, name) })
  return {
    folder,
    runtime,
    read: (name: string) => lireDocument(at(name), guard),
    open: (name: string) => ouvrirDansApplication(at(name), guard, runtime.system),
  }
}

it("hands over a document of up to 64 MiB, under its own name", async () => {
  const { folder, read } = openFolder()
  writeFileSync(join(folder, "plan.pdf"), "plan")
  symlinkSync(join(folder, "plan.pdf"), join(folder, "dernier.pdf"))
  // Read through the link, yet named after its target.
  expect(await read("dernier.pdf")).toEqual({ octets: Buffer.from("plan"), nom: "plan.pdf", taille: 4 })
  // Sets the size without writing the content: exactly 64 MiB passes, and one byte more is
  // refused.
  truncateSync(join(folder, "plan.pdf"), 64 * 1024 * 1024)
  expect((await read("plan.pdf")).octets).toHaveLength(64 * 1024 * 1024)
  truncateSync(join(folder, "plan.pdf"), 64 * 1024 * 1024 + 1)
  await expect(read("plan.pdf")).rejects.toThrow("Ce document est trop volumineux pour être affiché ici.")
})

it("opens documents with the system, and never says so when they did not open", async () => {
  const { folder, runtime, read, open } = openFolder()
  const plan = join(folder, "plan.dwg")
  writeFileSync(plan, "")
  mkdirSync(join(folder, "Lots"))
  expect(await open("plan.dwg")).toEqual({ ouvert: true, chemin: plan })
  expect(runtime.openedPaths).toEqual([plan])
  // Any text in this answer is the system's reason for not opening the file, and it must end up in
  // the error.
  runtime.answers.openPath = "aucune application"
  await expect(open("plan.dwg")).rejects.toThrow(
    "Le système n’a pas pu ouvrir ce document : aucune application",
  )
  for (const operation of [read, open]) {
    await expect(operation("Lots")).rejects.toThrow("Ce chemin ne désigne pas un document.")
  }
})

it("never has the system run a file, even through a link", async () => {
  const { folder, runtime, open } = openFolder()
  writeFileSync(join(folder, "Plan.bat"), "")
  // A harmless extension on the link must not hide the batch file behind it.
  symlinkSync(join(folder, "Plan.bat"), join(folder, "Plan.pdf"))
  writeFileSync(join(folder, "Plan"), "")
  // Without execute permission, this file with no extension is a document and opens. The same file
  // is refused once `chmodSync` makes it executable, so it appears only once in `openedPaths`.
  await open("Plan")
  chmodSync(join(folder, "Plan"), 0o755)
  for (const name of ["Plan.bat", "Plan.pdf", "Plan"]) {
    await expect(open(name)).rejects.toThrow("Le système n’a pas pu ouvrir ce document : ")
  }
  expect(runtime.openedPaths).toEqual([join(folder, "Plan")])
})

// An executable extension decides whatever the mode, in either case, and even before trailing dots
// and spaces, which Windows drops. Otherwise the execute bit counts only when the name has no real
// extension: `.30` in `outil-5.30` is part of a version, while `.7z` and `.ifc` mark documents
// even at 0o755. Only the last extension matters, so `Plan.bat.pdf` does not run.
it.each([
  ["Plan.BAT", 0o644, true],
  ["Plan.bat. .", 0o644, true],
  ["Devis.pdf.exe", 0o644, true],
  ["Chantier.lnk", 0o644, true],
  ["Chantier.desktop", 0o644, true],
  ["mise-a-jour.command", 0o644, true],
  ["outil-5.30", 0o755, true],
  ["Plan.bat.pdf", 0o755, false],
  ["Maquette.ifc", 0o755, false],
  ["Photos.7z", 0o755, false],
  ["Notes 5.30", 0o644, false],
  ["CCTP v1.2.docx", 0o644, false],
])("%s (%o) would run: %s", (name, mode, runs) => {
  // Nothing exists at this path: the name and the mode are enough.
  expect(isExecutable(`/chantier/${name}`, mode)).toBe(runs)
})
