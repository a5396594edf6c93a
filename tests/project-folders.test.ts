/*
 * Runs the desktop application on a temporary workstation and checks how the approval of folders
 * governs what pages may list, read, open and save. The application is laid out once for all
 * tests, and each test takes its own workstation from `projectWorkstation`, starts the application
 * there and chooses folders. The tests act through the visible page and through the bridge
 * `window.orvelDesktop`, then compare the answers with the files on disk. `tryDoors` puts the same
 * requests to a window before and after an approval changes.
 */
import { mkdirSync, mkdtempSync, readdirSync, rmSync, symlinkSync, writeFileSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import type { Page } from "puppeteer-core"
import { afterAll, beforeAll, expect, test } from "vitest"
import { lirePid } from "#shell/backend/pidTrace.ts"
import { installOfficeTool } from "#shell/project-folders/previews/testing/officeTool.ts"
import { layOutApplication, projectWorkstation } from "./harness/projectWorkstation.ts"

const application = mkdtempSync(join(tmpdir(), "orvel-folders-build-"))

beforeAll(() => layOutApplication(application))
afterAll(() => rmSync(application, { recursive: true }))

const NOTE = "Note sur les relevés d’étanchéité"

const shows = (page: Page, text: string) => page.waitForSelector(`::-p-text(${text})`)
/**
 * Matching the role as well as the name leaves out plain text with the same words.
 */
const press = (page: Page, name: string) => page.locator(`::-p-aria(${name}[role="button"])`).click()

/** In a conversation of its own. */
async function askForNote(page: Page): Promise<void> {
  await page.evaluate(() => void (location.hash = "/guid"))
  // `keyboard.type` sends its keys to whatever has the focus, so typing must wait until the new
  // textarea has it.
  await page.waitForSelector(".new-conversation textarea:focus")
  await page.keyboard.type("/scenario document Rédige une note")
  await page.keyboard.press("Enter")
}

/** From the file manager onto the page, which keeps what it is given as `dropped`. */
async function drop(page: Page, files: string[]): Promise<void> {
  await page.evaluate(() => {
    // A browser delivers a drop only where `dragover` has been cancelled.
    addEventListener("dragover", (event) => event.preventDefault())
    addEventListener("drop", (event) => {
      event.preventDefault()
      // The list is copied during the event, because the drag data cannot be read afterwards.
      Object.assign(window, { dropped: [...event.dataTransfer!.files] })
    })
  })
  // The drag is sent through the browser with paths on disk, which gives the page files that a
  // script could not make itself.
  const session = await page.createCDPSession()
  const data = { items: [], files, dragOperationsMask: 1 }
  for (const type of ["dragEnter", "dragOver", "drop"] as const)
    await session.send("Input.dispatchDragEvent", { type, x: 600, y: 400, data })
  await page.waitForFunction("window.dropped")
}

test("an approved folder receives what the user drops and what the assistant writes", async () => {
  const { home, site, start, opened } = projectWorkstation(application)
  const { page, projectId, chooseFolders } = await start()
  await chooseFolders(site)

  writeFileSync(join(home, "Plan.dwg"), "plan")
  mkdirSync(join(home, "Photos"))
  await drop(page, [join(home, "Plan.dwg"), join(home, "Photos")])
  const deposit = await page.evaluate(
    (projectId, dossier) => {
      const { dropped } = window as unknown as { dropped: File[] }
      // A `File` made by a script has no path on disk. It is the one counted in `sansChemin`,
      // while the two dropped entries are judged by their paths.
      const fichiers = [...dropped, new File(["x"], "fabriqué.txt")]
      return window.orvelDesktop!.apercu.deposer({ projectId, dossier, fichiers })
    },
    projectId,
    site,
  )
  expect(deposit).toMatchObject({
    deposes: [{ chemin: join(site, "Plan.dwg") }],
    refuses: [{ nom: "Photos", raison: "c’est un dossier : déposez des fichiers" }],
    sansChemin: 1,
  })

  await askForNote(page)
  await shows(page, `${NOTE}.docx`)
  // The same request gives the same name again. The second note must be saved beside the first
  // under another name, not over it.
  await askForNote(page)
  await shows(page, `${NOTE} (Orvel).docx`)
  const [tree] = await page.evaluate((id) => window.pageFunctions.listAuthorisedRoots(id), projectId)
  expect(tree!.children!.map(({ name }) => name)).toEqual(
    expect.arrayContaining(["Plan.dwg", `${NOTE}.docx`, `${NOTE} (Orvel).docx`]),
  )
  await press(page, "Ouvrir")
  await expect.poll(opened).toEqual([join(site, `${NOTE} (Orvel).docx`)])
})

/** Everything that a page may ask of a folder and of a document in it: the refusals, null for what was done. */
function tryDoors(page: Page, projectId: string, folder: string, name: string) {
  return page.evaluate(
    (projectId, dossier, filePath) => {
      const { apercu } = window.orvelDesktop!
      // The results keep this order, and callers depend on it: the first three are listing,
      // depositing and reading, the last is opening in an application.
      const attempts: Promise<unknown>[] = [
        apercu.lister({ projectId, racine: dossier }),
        apercu.deposer({ projectId, dossier, fichiers: [] }),
        apercu.lireDocument({ projectId, filePath }),
        apercu.demarrer({ projectId, filePath, panneau: "droite" }),
        apercu.ouvrirDansApplication({ projectId, filePath }),
      ]
      // A refusal becomes its message instead of a rejection, so `Promise.all` reports on all five
      // attempts and does not stop at the first failure.
      const succeeded = () => null
      return Promise.all(attempts.map((attempt) => attempt.then(succeeded, (error: Error) => error.message)))
    },
    projectId,
    folder,
    join(folder, name),
  )
}

test("a withdrawn folder closes in every window, until the user approves it again", async () => {
  const tool = installOfficeTool()
  const { home, site, start, opened } = projectWorkstation(application)
  const { page, projectId, chooseFolders } = await start({ OFFICECLI_BIN: tool.path })
  await chooseFolders(site)
  // A second window of the same application, so that the withdrawal can be checked beyond the
  // window where it happens.
  await page.evaluate(() => window.orvelDesktop!.ouvrirFenetre({ cle: "planning", hash: "/planning?a=1" }))
  const windows = await page.browser().pages()
  expect(windows).toHaveLength(2)

  const elsewhere = join(home, "Ailleurs")
  mkdirSync(elsewhere)
  // The link lies inside the approved folder but leads out of it. Its refusal below shows that the
  // real location counts, not the written path.
  symlinkSync(elsewhere, join(site, "lien"))
  for (const file of [join(elsewhere, "Métré.xlsx"), join(site, "Métré.xlsx"), join(site, "Plan.bat")])
    writeFileSync(file, "")
  const open = Array(5).fill(null)
  const closed = Array(5).fill(expect.stringMatching(/^Accès refusé : /))
  for (const window of windows) {
    expect(await tryDoors(window, projectId, site, "Métré.xlsx")).toEqual(open)
    expect(await tryDoors(window, projectId, join(site, "lien"), "Métré.xlsx")).toEqual(closed)
  }
  // The batch file is in an approved folder, yet opening it is refused because of its kind.
  expect((await tryDoors(page, projectId, site, "Plan.bat")).at(-1)).toContain("il lancerait un programme")
  // One opening for each window: the attempts through the link and the one on the batch file must
  // have left nothing here.
  expect(opened()).toEqual(windows.map(() => join(site, "Métré.xlsx")))

  // Called without a folder, this withdraws the approval given above.
  await chooseFolders()
  for (const window of windows) expect(await tryDoors(window, projectId, site, "Métré.xlsx")).toEqual(closed)
  // Polled because a process takes a moment to end.
  await expect.poll(tool.running).toEqual([])
  // The other window may be in front, and `askForNote` needs a textarea that has the focus.
  await page.bringToFront()
  await askForNote(page)
  await shows(page, "Aucun dossier de ce projet n’est autorisé sur ce poste.")
  expect(readdirSync(site)).not.toContain(`${NOTE}.docx`)

  await chooseFolders(site)
  // The note refused earlier is saved by the retry, without being asked for again.
  await press(page, "Réessayer l’enregistrement")
  await shows(page, `${NOTE}.docx`)
  expect(readdirSync(site)).toContain(`${NOTE}.docx`)
})

test("approvals outlive the application, and a service that is down changes nothing to them", async () => {
  const { site, start } = projectWorkstation(application)
  const studies = join(site, "02 - Études")
  const first = await start()
  const { page, projectId } = first
  await first.chooseFolders(site)
  // SIGKILL cannot be handled, so the service gets no chance to shut down in order.
  process.kill(lirePid(join(first.userData, "backend.pid")), "SIGKILL")
  const failure = await page.evaluate(
    (id) => window.pageFunctions.syncProjectRoots(id).catch((error: Error) => error.message),
    projectId,
  )
  expect(failure).toContain("Les dossiers du projet n’ont pas pu être vérifiés : ")
  const study = "Étude géotechnique G2 PRO.pdf"
  // `studies` is a subfolder of the approved `site`, so the approval must reach below the chosen
  // folder. Only listing, depositing and reading are compared.
  expect((await tryDoors(page, projectId, studies, study)).slice(0, 3)).toEqual([null, null, null])
  await page.close()
  // The first run must be over before the second starts on the same workstation.
  await first.ended

  // No folder is chosen in this run: the document can be drawn only thanks to the approval from
  // the first one.
  const second = await start()
  await second.page.evaluate(
    (id, path) => window.pageFunctions.showProjectFile(id, path),
    projectId,
    join(studies, study),
  )
  await second.page.waitForSelector("#project-file canvas")
})

test("a document waits for the service to list it, then for the user to choose its folder", async () => {
  const { home, site, start } = projectWorkstation(application)
  const { page, chooseFolders } = await start()
  const reports = join(home, "Rapports")
  mkdirSync(reports)
  // With two approved folders the destination is open, which leads to the question below.
  await chooseFolders(site, reports)
  await page.evaluate(() => {
    // The original function stays in this closure, so `mend` can put it back.
    const { fetch } = window
    const mend = () => void (window.fetch = fetch)
    // Only addresses containing `/deliverables?` get the status 500. Other requests go through
    // unchanged, so the note itself is still written.
    const fail = async (...request: Parameters<typeof fetch>) =>
      String(request[0]).includes("/deliverables?") ? new Response(null, { status: 500 }) : fetch(...request)
    Object.assign(window, { fetch: fail, mend })
  })
  await askForNote(page)
  await page.waitForSelector("::-p-aria(Réessayer l’enregistrement)")
  await page.evaluate("mend()")
  await press(page, "Réessayer l’enregistrement")
  await shows(page, "Dans quel dossier enregistrer ce document ?")
  await press(page, "Rapports")
  await shows(page, `${NOTE}.docx`)
  expect(readdirSync(reports)).toEqual([`${NOTE}.docx`])
})
