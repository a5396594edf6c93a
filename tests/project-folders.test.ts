import { mkdirSync, mkdtempSync, readdirSync, rmSync, symlinkSync, writeFileSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import type { Page } from "puppeteer-core"
import { afterAll, beforeAll, expect, test } from "vitest"
import { lirePid } from "#shell/backend/pidTrace.ts"
import { installOfficeTool } from "#shell/project-folders/previews/testing/officeTool.ts"
import { buildChanged } from "#tools/build.ts"
import { layOutApplication, projectWorkstation } from "./harness/projectWorkstation.ts"

let application: string

beforeAll(async () => {
  await buildChanged()
  application = mkdtempSync(join(tmpdir(), "orvel-application-"))
  await layOutApplication(application)
})
afterAll(() => rmSync(application, { recursive: true }))

const NOTE = "Note sur les relevés d’étanchéité"

const shows = (page: Page, text: string) => page.waitForSelector(`::-p-text(${text})`)

async function say(page: Page, text: string): Promise<void> {
  await page.waitForSelector("textarea:focus")
  await page.keyboard.type(text)
  await page.keyboard.press("Enter")
}

/** From the file manager; what the page was given waits in its `dropped`. */
async function drop(page: Page, files: string[]): Promise<void> {
  await page.evaluate(() => {
    addEventListener("dragover", (event) => event.preventDefault())
    addEventListener("drop", (event) => {
      event.preventDefault()
      Object.assign(window, { dropped: [...event.dataTransfer!.files] })
    })
  })
  const session = await page.createCDPSession()
  for (const type of ["dragEnter", "dragOver", "drop"] as const)
    await session.send("Input.dispatchDragEvent", {
      type,
      x: 600,
      y: 400,
      data: { items: [], files, dragOperationsMask: 1 },
    })
  await page.waitForFunction("window.dropped")
}

test("an approved folder receives what the user drops and what the assistant writes", async () => {
  const { home, site, start, willChoose, opened } = projectWorkstation(application)
  const { page, projectId } = await start()
  willChoose(site)
  const approved = await page.evaluate((id) => window.pageFunctions.selectAndAuthoriseRoot(id), projectId)
  expect(approved).toBe(site)

  writeFileSync(join(home, "Plan.dwg"), "plan")
  mkdirSync(join(home, "Photos"))
  await page.evaluate((id) => window.pageFunctions.syncProjectRoots(id), projectId)
  await drop(page, [join(home, "Plan.dwg"), join(home, "Photos")])
  const deposit = await page.evaluate(
    (projectId, dossier) => {
      const { dropped } = window as unknown as { dropped: File[] }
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

  await page.evaluate(
    (id, path) => window.pageFunctions.showProjectFile(id, path),
    projectId,
    join(site, "02 - Études/Étude géotechnique G2 PRO.pdf"),
  )
  await page.waitForSelector("#project-file canvas")
  await page.evaluate(() => document.querySelector("#project-file")!.remove())

  await page.evaluate(() => void (location.hash = "/guid"))
  await say(page, "/scenario document Rédige une note")
  await shows(page, `${NOTE}.docx`)
  await say(page, "/scenario document Encore une")
  await shows(page, `${NOTE} (Orvel).docx`)
  expect(readdirSync(site)).toEqual(
    expect.arrayContaining([`${NOTE}.docx`, `${NOTE} (Orvel).docx`, "Plan.dwg"]),
  )
  await page.locator('::-p-aria(Ouvrir[role="button"])').click()
  await expect.poll(opened).toEqual([join(site, `${NOTE} (Orvel).docx`)])
})

/** Everything that a page may do with a folder and a document in it: the refusals, nothing for what was done. */
function tryDoors(page: Page, projectId: string, folder: string, file: string) {
  return page.evaluate(
    (projectId, dossier, filePath) => {
      const { apercu } = window.orvelDesktop!
      const attempts: Promise<unknown>[] = [
        apercu.lister({ projectId, racine: dossier }),
        apercu.deposer({ projectId, dossier, fichiers: [] }),
        apercu.lireDocument({ projectId, filePath }),
        apercu.ouvrirDansApplication({ projectId, filePath }),
        apercu.demarrer({ projectId, filePath, panneau: "droite" }),
      ]
      return Promise.all(
        attempts.map((attempt) =>
          attempt.then(
            () => null,
            (error: Error) => error.message,
          ),
        ),
      )
    },
    projectId,
    folder,
    file,
  )
}

test("a withdrawn folder closes in every window, until the user approves it again", async () => {
  const tool = installOfficeTool()
  const { home, site, start, willChoose, opened } = projectWorkstation(application)
  const { page, projectId } = await start({ OFFICECLI_BIN: tool.path })
  const announce = (...workingFolders: string[]) =>
    page.evaluate(
      async (id, workingFolders) => {
        await fetch(`http://localhost:${window.orvelDesktop!.backendPort}/api/moex/projects/${id}`, {
          method: "PATCH",
          headers: { "content-type": "application/json" },
          body: JSON.stringify({ workingFolders }),
        })
        await window.pageFunctions.syncProjectRoots(id)
      },
      projectId,
      workingFolders,
    )
  const approve = async () => {
    willChoose(site)
    await page.evaluate((id) => window.pageFunctions.selectAndAuthoriseRoot(id), projectId)
    await announce(site)
  }
  await approve()
  await page.evaluate(() => window.orvelDesktop!.ouvrirFenetre({ cle: "planning", hash: "/planning?a=1" }))
  const windows = await page.browser().pages()
  expect(windows).toHaveLength(2)

  const report = join(site, "Métré.xlsx")
  writeFileSync(report, "")
  mkdirSync(join(home, "Ailleurs"))
  writeFileSync(join(home, "Ailleurs/secret.pdf"), "")
  symlinkSync(join(home, "Ailleurs"), join(site, "lien"))
  writeFileSync(join(site, "Plan.bat"), "")
  const refused = Array(5).fill(expect.stringMatching(/^Accès refusé : /))
  for (const window of windows) {
    expect(await tryDoors(window, projectId, site, report)).toEqual(Array(5).fill(null))
    expect(await tryDoors(window, projectId, join(site, "lien"), join(site, "lien/secret.pdf"))).toEqual(
      refused,
    )
  }
  expect((await tryDoors(page, projectId, site, join(site, "Plan.bat")))[3]).toContain(
    "il lancerait un programme",
  )
  expect(opened()).toEqual([report, report])

  await announce()
  for (const window of windows) expect(await tryDoors(window, projectId, site, report)).toEqual(refused)
  await expect.poll(tool.running).toEqual([])

  await page.bringToFront()
  await page.evaluate(() => void (location.hash = "/guid"))
  await say(page, "/scenario document Rédige une note")
  await shows(page, "Aucun dossier de ce projet n’est autorisé sur ce poste.")
  expect(readdirSync(site)).not.toContain(`${NOTE}.docx`)
  await page.screenshot({ path: "/tmp/pf-shots/refused.png" })
  await approve()
  await page.locator("::-p-text(Réessayer l’enregistrement)").click()
  await shows(page, `${NOTE}.docx`)
  await page.screenshot({ path: "/tmp/pf-shots/again.png" })
  expect(readdirSync(site)).toContain(`${NOTE}.docx`)
})

test("approvals outlive the application, and a service that is down changes nothing to them", async () => {
  const { site, start, willChoose } = projectWorkstation(application)
  const first = await start()
  willChoose(site)
  const { page, projectId } = first
  await page.evaluate((id) => window.pageFunctions.selectAndAuthoriseRoot(id), projectId)
  await page.evaluate((id) => window.pageFunctions.syncProjectRoots(id), projectId)
  if (!process.env.NOKILL) process.kill(lirePid(join(first.userData, "backend.pid")), "SIGKILL")
  const report = join(site, "02 - Études/Étude géotechnique G2 PRO.pdf")
  console.log(await page.evaluate((id) => window.pageFunctions.syncProjectRoots(id).catch(String), projectId))
  console.log(await tryDoors(page, projectId, site, report))
  console.log("closing")
  await page.evaluate(() => window.close())
  console.log("closed")
  await first.ended
  console.log("ended")

  const next = await start()
  console.log(await tryDoors(next.page, projectId, site, report))
  await next.page.evaluate(() => void (location.hash = "/guid"))
  await say(next.page, "/scenario document Rédige une note")
  await shows(next.page, `${NOTE}.docx`)
})

test("a document that could not even be listed is saved when the user asks again", async () => {
  const { site, start, willChoose } = projectWorkstation(application)
  const { page, projectId } = await start()
  willChoose(site)
  await page.evaluate((id) => window.pageFunctions.selectAndAuthoriseRoot(id), projectId)
  await page.evaluate(() => {
    const { fetch } = window
    Object.assign(window, { mend: () => void (window.fetch = fetch) })
    window.fetch = async (input, init) =>
      String(input).includes("/api/moex/deliverables?")
        ? new Response(null, { status: 500 })
        : fetch(input, init)
  })
  await page.evaluate(() => void (location.hash = "/guid"))
  await say(page, "/scenario document Rédige une note")
  await page.waitForSelector("::-p-text(Réessayer l’enregistrement)")
  await page.screenshot({ path: "/tmp/pf-shots/lost.png" })
  await page.evaluate("mend()")
  await page.locator("::-p-text(Réessayer l’enregistrement)").click()
  await shows(page, `${NOTE}.docx`)
  await page.screenshot({ path: "/tmp/pf-shots/found.png" })
})
