/*
 * Checks the approvals together with their real file, in a temporary folder, with simulated
 * dialogs and keychain. Calling `start` again on the same path plays a new run of the application,
 * since each instance reads the file once and then works from memory. The tests follow an approval
 * from the dialog to the next run, then show that invalid choices and doubtful files give no
 * access.
 */
import {
  existsSync,
  mkdirSync,
  readFileSync,
  readdirSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from "node:fs"
import { join } from "node:path"
import { expect, it } from "vitest"
import { createFakeRuntime } from "#runtime/testing/fakeRuntime.ts"
import { temporaryFolder } from "#shell/testing/temporaryFolder.ts"
import { reel } from "../realPath.ts"
import { createApprovedRoots } from "./approvedRoots.ts"
import { createApprovedRootsFile } from "./approvedRootsFile.ts"

async function openApprovals({ keychain = true } = {}) {
  // Resolved at once, because approvals hold real paths and the expectations compare them as text.
  const folder = await reel(temporaryFolder())
  const path = join(folder, "orvel", "apercu-autorisations.bin")
  const start = (hasKeychain = keychain) => {
    const runtime = createFakeRuntime({ keychain: hasKeychain })
    const approvals = createApprovedRoots({
      file: createApprovedRootsFile(() => path, runtime.protectedStorage),
      dialogs: runtime.dialogs,
      surRevocation: () => undefined,
    })
    // The simulated dialog answers with `chosen`; null stands for a user who gives up.
    const approve = (projectId: unknown, chosen: string | null) => {
      runtime.answers.selectFolder = chosen
      return approvals.selectionnerEtAutoriserRacine(projectId, null)
    }
    return { ...approvals, approve }
  }
  const site = join(folder, "Chantier")
  mkdirSync(site)
  return { folder, path, site, start }
}

it("keeps what the user designated, once and in its real form, from one run to the next", async () => {
  const { folder, path, site, start } = await openApprovals()
  symlinkSync(site, join(folder, "raccourci"))
  const first = start()
  expect(await first.approve("p", null)).toBeNull()
  expect(existsSync(path)).toBe(false)

  // The shortcut is stored as the folder it leads to, so choosing `site` directly on the next line
  // adds no second entry.
  expect(await first.approve("p", join(folder, "raccourci"))).toBe(site)
  await first.approve("p", site)
  // An identifier that would disturb a plain object must survive as an ordinary key, both in
  // memory and through the JSON. Likewise, `constructor` must find nothing below.
  await first.approve("__proto__", folder)
  expect(statSync(path).mode & 0o777).toBe(0o600)
  expect(readFileSync(path, "utf8")).not.toContain("Chantier")
  // The draft written beside the file has been renamed, so nothing else remains.
  expect(readdirSync(join(folder, "orvel"))).toHaveLength(1)

  const second = start()
  expect(second.racinesApprouvees("p")).toEqual([site])
  expect(second.racinesApprouvees("__proto__")).toEqual([folder])
  expect(second.racinesApprouvees("constructor")).toEqual([])
  second.revoquerRacines("p", [site])
  expect(start().racinesApprouvees("p")).toEqual([])
})

it("refuses what is no folder, and a project without a name", async () => {
  const { folder, start } = await openApprovals()
  writeFileSync(join(folder, "plan.pdf"), "")
  const { approve } = start()
  await expect(approve("p", join(folder, "plan.pdf"))).rejects.toThrow(
    "Autorisation refusée : ce n’est pas un dossier",
  )
  await expect(approve("p", join(folder, "absent"))).rejects.toThrow("ENOENT")
  for (const project of [" ", undefined, 3]) {
    await expect(approve(project, folder)).rejects.toThrow("Autorisation refusée : projet non identifié")
  }
})

// Where `p` has a valid entry of its own, it is lost too: one bad part discards the whole file.
it.each([
  ["no JSON", "{"],
  ["another version", { version: 2, projets: { p: ["/a"] } }],
  ["a list of projects", { version: 1, projets: [["/a"]] }],
  ["a project without a name", { version: 1, projets: { p: ["/a"], " ": [] } }],
  ["one relative path", { version: 1, projets: { p: ["/a"], q: ["a"] } }],
])("opens nothing from a doubtful file: %s", async (_case, content) => {
  // Without a keychain the file is plain JSON, so the test can write its content directly and read
  // it back.
  const { path, site, start } = await openApprovals({ keychain: false })
  mkdirSync(join(path, ".."))
  writeFileSync(path, typeof content === "string" ? content : JSON.stringify(content))
  const approvals = start()
  expect(approvals.racinesApprouvees("p")).toEqual([])
  // The next approval starts from an empty state and replaces the doubtful file: only `q` remains.
  await approvals.approve("q", site)
  expect(JSON.parse(readFileSync(path, "utf8"))).toEqual({ version: 1, projets: { q: [site] } })
  // Written plain, then read where a keychain is expected.
  expect(start(true).racinesApprouvees("q")).toEqual([])
})
