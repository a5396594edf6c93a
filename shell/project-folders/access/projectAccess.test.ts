/*
 * Runs project access against real temporary folders and a backend whose replies the test chooses.
 * A folder opens only when two sources agree: `approve` plays the user's choice, while `announce`
 * followed by `synchronise` plays the backend's list. The tests then change one source, the disk
 * or the timing, and check which approvals survive. The tables at the end check two helpers on
 * their own, path containment and validation of the backend address.
 */
import { mkdirSync, renameSync, rmSync, symlinkSync, writeFileSync } from "node:fs"
import { join } from "node:path"
import { expect, it } from "vitest"
import { baseValidee } from "../backendCalls.ts"
import { sousRacine } from "../realPath.ts"
import { openProjectSite, PROJECT, type ProjectAnswer } from "../testing/projectSite.ts"

async function openWith(...names: string[]) {
  const site = await openProjectSite()
  // Folders are created and returned in the order of the names, which lets the tests destructure
  // them by position.
  const folders = names.map((name) => join(site.folder, name))
  for (const folder of folders) mkdirSync(folder, { recursive: true })
  const open = (filePath: unknown, projectId: unknown = PROJECT) =>
    site.call("apercu:lireDocument", { projectId, filePath })
  return { ...site, folders, open }
}

it("opens a folder that is both approved and announced in this run", async () => {
  const site = await openWith("Chantier", "Chantier-a")
  const [folder, neighbour] = site.folders as [string, string]
  const plan = join(folder, "plan.pdf")
  writeFileSync(plan, "plan")
  writeFileSync(join(neighbour, "plan.pdf"), "autre")
  symlinkSync(neighbour, join(folder, "lien"))
  await site.approve(folder)
  // Approval alone opens nothing. `plan` exists, so its real path is found and the refusal comes
  // from the missing synchronisation; `absent` fails one step earlier, while its path is being
  // resolved.
  await expect(site.open(plan)).rejects.toThrow("Accès refusé : ce projet n’a pas été synchronisé")
  await expect(site.open(join(folder, "absent"))).rejects.toThrow("Accès refusé : chemin introuvable")

  site.announce([folder, neighbour])
  expect(await site.synchronise()).toEqual([
    { chemin: folder, etat: "authorized" },
    { chemin: neighbour, etat: "reauthorization-required" },
  ])
  expect(site.requests.at(-1)).toMatchObject({
    url: `/api/moex/projects/${PROJECT}`,
    headers: { authorization: "Bearer jeton", "x-orvel-shell": "secret-du-poste" },
  })
  expect(await site.open(plan)).toMatchObject({ nom: "plan.pdf", taille: 4 })
  // The neighbour is announced but not approved, the link inside the approved folder really leads
  // to that neighbour, and `..` climbs to the parent. All three are judged by their real path.
  for (const outside of [join(neighbour, "plan.pdf"), join(folder, "lien", "plan.pdf"), `${folder}/..`]) {
    await expect(site.open(outside)).rejects.toThrow(
      "Accès refusé : ce chemin n’appartient à aucun dossier autorisé pour ce projet",
    )
  }
  // Not even looked for.
  for (const share of ["//ailleurs.exemple/partage/a.png", String.raw`\\ailleurs.exemple\partage\a.png`])
    await expect(site.open(share)).rejects.toThrow("n’appartient à aucun dossier")
  await expect(site.open("")).rejects.toThrow("Accès refusé : chemin absent")
  await expect(site.open(plan, "chantier-2")).rejects.toThrow("n’a pas été synchronisé")
  await expect(site.open(plan, " ")).rejects.toThrow("Autorisation refusée : projet non identifié")
})

// Each row pairs a piece of the expected message with the reply that causes it. The last reply has
// the right id and fails only because `workingFolders` is not a list.
it.each<[string, ProjectAnswer]>([
  ["Votre session a expiré", { status: 401 }],
  ["(404).", { status: 404 }],
  [" : ", { status: 302, headers: { location: "/ailleurs" } }],
  [" : réponse illisible", { body: "<html>" }],
  [" : réponse inattendue", { body: null }],
  [" : réponse inattendue", { body: { id: "autre", workingFolders: [] } }],
  [" : format inattendu", { body: { data: { id: PROJECT, workingFolders: "/a" } } }],
])("withdraws nothing on a doubtful answer: %s", async (message, answer) => {
  const site = await openWith("Chantier")
  const [folder] = site.folders as [string]
  await site.approve(folder)
  site.announce([folder])
  await site.synchronise()
  site.answer(() => answer)
  await expect(site.synchronise()).rejects.toThrow(message)
  // One request for each synchronisation: the redirection was not followed by a third.
  expect(site.requests).toHaveLength(2)
  // This message proves that access still holds: the guard let the folder through, and it is
  // refused only for not being a document.
  await expect(site.open(folder)).rejects.toThrow("Ce chemin ne désigne pas un document.")
})

it("withdraws for good what the project no longer has", async () => {
  const site = await openWith("Chantier", "Chantier/Lots")
  const [folder, inner] = site.folders as [string, string]
  await site.approve(folder)
  // Announcing a subfolder does not keep its approved parent: approvals are compared with
  // announced paths by equality. `folder` is withdrawn here, which is why it needs a new
  // authorisation when it is announced again below.
  site.announce([inner])
  expect(await site.synchronise()).toEqual([{ chemin: inner, etat: "reauthorization-required" }])
  await site.approve(inner)
  site.announce([folder, inner])
  expect(await site.synchronise()).toMatchObject([
    { etat: "reauthorization-required" },
    { etat: "authorized" },
  ])
  // A project with the right id and no `workingFolders` is a valid empty list, so this reply does
  // withdraw `inner`.
  site.answer(() => ({ body: { data: { id: PROJECT } } }))
  expect(await site.synchronise()).toEqual([])
  // After a restart the approvals are read from the file again, so this shows that the withdrawal
  // was written and not merely held in memory.
  site.restart()
  site.announce([inner])
  expect(await site.synchronise()).toMatchObject([{ etat: "reauthorization-required" }])
})

it("withdraws every folder, even when that can't be written down", async () => {
  const site = await openWith("Nord", "Sud")
  for (const folder of site.folders) await site.approve(folder)
  const file = join(site.folder, "orvel/apercu-autorisations.bin")
  // With a directory in the place of the file, the final rename of the write fails. The approvals
  // in memory were changed before that write, so both folders stay closed despite the error.
  rmSync(file)
  mkdirSync(file)
  site.announce([])
  await expect(site.synchronise()).rejects.toThrow("EISDIR")
  site.announce(site.folders)
  expect(await site.synchronise()).toMatchObject(
    site.folders.map(() => ({ etat: "reauthorization-required" })),
  )
})

it("keeps the approvals of a disk that is away", async () => {
  const site = await openWith("disque/Chantier")
  const [folder] = site.folders as [string]
  const link = join(site.folder, "lien")
  symlinkSync(folder, link)
  await site.approve(folder)
  // The project announces a link and the approval holds its real target. With the disk renamed,
  // neither can be resolved, so the missing match proves nothing and the approval is kept. Once
  // the disk is back, the link resolves to `folder` and matches again.
  site.announce([link])
  renameSync(join(site.folder, "disque"), join(site.folder, "tiroir"))
  expect(await site.synchronise()).toEqual([{ chemin: link, etat: "reauthorization-required" }])
  renameSync(join(site.folder, "tiroir"), join(site.folder, "disque"))
  expect(await site.synchronise()).toEqual([{ chemin: folder, etat: "authorized" }])
})

it("closes an approved folder that a link to another place has replaced", async () => {
  const site = await openWith("Chantier", "Ailleurs")
  const [folder, elsewhere] = site.folders as [string, string]
  writeFileSync(join(elsewhere, "secret.pdf"), "")
  await site.approve(folder)
  site.announce([folder])
  await site.synchronise()
  rmSync(folder, { recursive: true })
  // The path as written is still under the approved folder, but its real path is now under
  // `elsewhere`.
  symlinkSync(elsewhere, folder)
  await expect(site.open(join(folder, "secret.pdf"))).rejects.toThrow("n’appartient à aucun dossier")
})

it("believes the synchronisation started last, and lets none judge what was approved meanwhile", async () => {
  const site = await openWith("Chantier", "Nouveau")
  const [folder, added] = site.folders as [string, string]
  await site.approve(folder)
  // Starts a synchronisation, holds its reply back, and hands over a function that releases it
  // with the folders of the test's choice.
  const startLate = async () => {
    const answer = Promise.withResolvers<ProjectAnswer>()
    const count = site.requests.length
    site.answer(() => answer.promise)
    const outcome = site.synchronise()
    // Once the request is seen, the synchronisation has already noted which folders were approved.
    // What the test approves after this point is missing from that note.
    await expect.poll(() => site.requests.length).toBe(count + 1)
    // The outcome is reached through a function because an async function that returned the
    // promise itself would wait for it, and the reply could then never be released.
    return (workingFolders: string[]) => {
      answer.resolve({ body: { id: PROJECT, workingFolders } })
      return outcome
    }
  }
  const first = await startLate()
  await site.approve(added)
  // The reply omits `added`, yet cannot withdraw it: only `folder` was approved when this
  // synchronisation started.
  await first([folder])

  const second = await startLate()
  site.announce([folder, added])
  const both = [
    { chemin: folder, etat: "authorized" },
    { chemin: added, etat: "authorized" },
  ]
  expect(await site.synchronise()).toEqual(both)
  // The late reply lists nothing, but a synchronisation started after it has already finished. It
  // therefore changes nothing and answers with the newer folders; the next line checks that no
  // approval was lost.
  expect(await second([])).toEqual(both)
  expect(await site.synchronise()).toEqual(both)
})

// Sharing the first letters is not enough: `/chantier-a` is a neighbour of `/chantier`. Case
// counts, and the root `/` must work although it already ends with a separator.
it.each([
  ["/chantier", "/chantier", true],
  ["/chantier/plan.pdf", "/chantier", true],
  ["/chantier-a/plan.pdf", "/chantier", false],
  ["/Chantier/plan.pdf", "/chantier", false],
  ["/plan.pdf", "/", true],
])("%s under %s: %s", (path, root, isUnder) => {
  expect(sousRacine(path, root)).toBe(isUnder)
})

// The third address only begins like the loopback one, and in the fourth what precedes `@` is a
// user name. The host must be compared whole for both to be refused.
it.each([
  ["pas une adresse", ""],
  ["ftp://127.0.0.1/", "protocole non autorisé"],
  ["http://127.0.0.1.exemple.fr:3100", "seule la boucle locale est autorisée"],
  ["http://127.0.0.1@exemple.fr", "seule la boucle locale est autorisée"],
])("never hands the token to %s", (address, reason) => {
  expect(() => baseValidee(address)).toThrow(`Adresse du service local invalide${reason && ` : ${reason}`}`)
})
