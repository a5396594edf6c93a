/*
 * Checks lister against real folders on disk: paging, the budget of 2000 entries, depth, links and
 * unreadable folders. The tests lay out a tree with layOut and walk it through list, whose guard
 * lets the given root pass unchanged.
 */
import { chmodSync, mkdirSync, realpathSync, symlinkSync, writeFileSync } from "node:fs"
import { join } from "node:path"
import { expect, it } from "vitest"
import type { FolderEntry } from "#common/desktop/orvelDesktop.ts"
import { temporaryFolder } from "#shell/testing/temporaryFolder.ts"
import { lister } from "./lister.ts"

/**
 * A path with a final slash becomes a folder, any other an empty file. The root is taken in its
 * real form because lister gives the targets of links by their real path, and the expected paths
 * must match.
 */
function layOut(...paths: string[]): string {
  const folder = realpathSync(temporaryFolder())
  for (const path of paths) {
    mkdirSync(join(folder, path, ".."), { recursive: true })
    if (path.endsWith("/")) mkdirSync(join(folder, path), { recursive: true })
    else writeFileSync(join(folder, path), "")
  }
  return folder
}

const list = (racine: string, profondeur?: unknown, depuis?: unknown) =>
  lister({ projectId: "p", racine, profondeur, depuis }, async () => racine)

const namesOf = (entries: FolderEntry[]): unknown[] =>
  entries
    .map((entry) =>
      entry.type === "dossier" ? [entry.nom, entry.aDesEnfants, namesOf(entry.enfants)] : entry.nom,
    )
    .toSorted()

it("pages through a large folder: every file once, none of the hidden ones", async () => {
  // Hidden names fall on every 41st index, 100 of 4100. They cost budget like the others, so the
  // pages end after 2000 and 4000 entries read, and the last one reads 100.
  const names = Array.from({ length: 4100 }, (_, index) => (index % 41 === 0 ? `.${index}` : `${index}.pdf`))
  const folder = layOut(...names)
  const seen: string[] = []
  const pages: unknown[] = []
  let depuis: number | null = 0
  while (depuis !== null) {
    const page = await list(folder, 1, depuis)
    expect(page.complet).toBe(true)
    seen.push(...page.entrees.map(({ nom }) => nom))
    pages.push(page.suite)
    depuis = page.suite
  }
  expect(pages).toEqual([2000, 4000, null])
  expect(seen.toSorted()).toEqual(names.filter((name) => !name.startsWith(".")).toSorted())
  // Without a depth, one budget serves the whole tree and nothing can be resumed.
  expect(await list(folder, "1", 2000)).toMatchObject({ suite: null, lacunes: ["plafond d’entrées atteint"] })
})

it("ends at the last entry that the budget allows", async () => {
  // 1999 files and one folder spend the budget of 2000 exactly. The next read finds the end, so
  // neither suite nor a gap is set.
  const folder = layOut(...Array.from({ length: 1999 }, (_, index) => `${index}`), "dossier/")
  for (const depth of [1, 2, undefined]) {
    expect(await list(folder, depth)).toMatchObject({ complet: true, lacunes: [], suite: null })
  }
})

it("walks as deep as asked, and tells which folders go further", async () => {
  const folder = layOut("a/b/c/d/e/f/g.pdf", "a/vide/", "masqué/.DS_Store", "node_modules/x.js")
  expect(namesOf((await list(folder, 1)).entrees)).toEqual([
    ["a", true, []],
    ["masqué", true, []],
  ])
  // Walked at level 2, masqué turns out to hold only an ignored name and its flag is false; at
  // depth 1 the probe counted .DS_Store as content.
  expect(namesOf((await list(folder, 2)).entrees)).toEqual([
    [
      "a",
      true,
      [
        ["b", true, []],
        ["vide", false, []],
      ],
    ],
    ["masqué", false, []],
  ])
  const gap = `profondeur maximale atteinte : ${join(folder, "a/b/c/d/e/f")}`
  // 0 and 2.5 count as no depth and 10 is cut to 6, so all four reach f at level 6, where the
  // probe finds g.pdf.
  for (const depth of [undefined, 0, 2.5, 10]) expect((await list(folder, depth)).lacunes).toEqual([gap])
  expect((await list(folder, 3)).complet).toBe(true)
})

it("follows links that stay in the folder, and says nothing of the others", async () => {
  const folder = layOut("Lots/03/plan.pdf", "Ailleurs/secret.pdf")
  const lots = join(folder, "Lots")
  symlinkSync(join(lots, "03"), join(lots, "étanchéité"))
  // This link leads out of Lots and the next one nowhere: follow gives null for both, and no gap
  // is noted.
  symlinkSync(join(folder, "Ailleurs"), join(lots, "dehors"))
  symlinkSync(join(lots, "absent"), join(lots, "rompu"))
  symlinkSync(lots, join(lots, "03", "boucle"))
  const { entrees, complet } = await list(lots, 1)
  expect(complet).toBe(true)
  expect(entrees.toSorted((left, right) => left.nom.localeCompare(right.nom))).toMatchObject([
    { nom: "03", chemin: join(lots, "03") },
    { nom: "étanchéité", chemin: join(lots, "03"), type: "dossier" },
  ])
  // The loop ends with the depth.
  expect((await list(lots)).lacunes.length).toBeGreaterThan(0)
})

it("names what it could not read, and goes on", async () => {
  const folder = layOut("plan.pdf", "fermé/x.pdf")
  const file = join(folder, "plan.pdf")
  expect(await list(file)).toMatchObject({ entrees: [], lacunes: [`dossier illisible : ${file}`] })
  // Root reads folders whatever their mode, so the chmod would prove nothing.
  if (process.getuid?.() === 0) return
  chmodSync(join(folder, "fermé"), 0)
  expect((await list(folder)).lacunes).toEqual([`dossier illisible : ${join(folder, "fermé")}`])
})
