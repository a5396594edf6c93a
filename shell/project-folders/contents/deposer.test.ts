/*
 * Drops real files into a real folder and checks both the report and what is left on disk. Each
 * file is judged on its own, so refusals sit beside successes in one result, whereas a bad
 * destination or too many files rejects the whole call. Counting the entries of the destination
 * also shows that no temporary copy stays behind.
 */
import {
  mkdirSync,
  readdirSync,
  readFileSync,
  realpathSync,
  symlinkSync,
  truncateSync,
  writeFileSync,
} from "node:fs"
import { join } from "node:path"
import { expect, it } from "vitest"
import { temporaryFolder } from "#shell/testing/temporaryFolder.ts"
import { reel } from "../realPath.ts"
import { deposer } from "./deposer.ts"

function openFolders() {
  const folder = realpathSync(temporaryFolder())
  const destination = join(folder, "Chantier")
  const desk = join(folder, "Bureau")
  mkdirSync(destination)
  mkdirSync(desk)
  // This guard only resolves the real path and approves everything, so access rules play no part
  // here.
  const deposit = (chemins: string[], dossier = destination) =>
    deposer({ projectId: "p", dossier, chemins }, (_projectId, path) => reel(path as string))
  return { destination, desk, deposit }
}

it("copies each file beside those that are there, and says which it could not", async () => {
  const { destination, desk, deposit } = openFolders()
  const here = join(destination, "déjà.pdf")
  const plan = join(desk, "plan.v2.pdf")
  const huge = join(desk, "vidéo.mp4")
  writeFileSync(here, "")
  writeFileSync(plan, "nouveau")
  writeFileSync(join(destination, "plan.v2.pdf"), "ancien")
  // A name held by a link is taken: nothing is written where it leads.
  symlinkSync(join(desk, "piège"), join(destination, "plan.v2 (2).pdf"))
  writeFileSync(huge, "")
  // Extends the file to one byte above the limit without writing its content.
  truncateSync(huge, 200 * 1024 * 1024 + 1)

  // `plan.v2.pdf` is refused because it is relative, and `/` because it has no name, hence the
  // label `fichier`. For `plan`, the plain name and number 2 are taken, so it lands on number 3.
  const result = await deposit([plan, desk, here, huge, "plan.v2.pdf", join(desk, "absent"), "/"])
  expect(result).toEqual({
    dossier: destination,
    deposes: [{ nom: "plan.v2 (3).pdf", chemin: join(destination, "plan.v2 (3).pdf") }],
    refuses: [
      { nom: "Bureau", raison: "c’est un dossier : déposez des fichiers" },
      { nom: "déjà.pdf", raison: "il est déjà dans ce dossier" },
      { nom: "vidéo.mp4", raison: "trop volumineux (200 Mo au plus)" },
      { nom: "plan.v2.pdf", raison: "introuvable" },
      { nom: "absent", raison: "introuvable" },
      { nom: "fichier", raison: "introuvable" },
    ],
  })
  expect(readFileSync(join(destination, "plan.v2.pdf"), "utf8")).toBe("ancien")
  expect(readFileSync(join(destination, "plan.v2 (3).pdf"), "utf8")).toBe("nouveau")
  // Writing through the dangling link would have created this file on the desk.
  expect(readdirSync(desk)).not.toContain("piège")
  // Two earlier files, the link and the new copy.
  expect(readdirSync(destination)).toHaveLength(4)
})

it("gives up on a name that ninety-nine files bear, and leaves nothing behind", async () => {
  const { destination, desk, deposit } = openFolders()
  writeFileSync(join(desk, ".env"), "")
  // The plain name counts as the first, followed by numbers 2 to 99, so every name that may be
  // tried is taken.
  for (let n = 1; n <= 99; n += 1) writeFileSync(join(destination, n === 1 ? ".env" : `.env (${n})`), "")
  expect((await deposit([join(desk, ".env")])).refuses).toEqual([
    { nom: ".env", raison: "trop de fichiers portent déjà ce nom" },
  ])
  expect(readdirSync(destination)).toHaveLength(99)
})

it("refuses the whole gesture when there are too many files, or no folder to receive them", async () => {
  const { destination, desk, deposit } = openFolders()
  const files = Array.from({ length: 51 }, (_, index) => join(desk, `${index}.pdf`))
  for (const file of files) writeFileSync(file, "")
  await expect(deposit(files)).rejects.toThrow("Dépôt refusé : 50 fichiers au plus à la fois")
  expect(readdirSync(destination)).toEqual([])
  // Exactly fifty still pass.
  expect((await deposit(files.slice(1))).deposes).toHaveLength(50)
  // There are 51 files here too, but the destination is checked before their number.
  await expect(deposit(files, files[0])).rejects.toThrow("Dépôt refusé : la destination n’est pas un dossier")
})
