/*
 * Checks what surrounds the modules: the first setup, the choice of the current project, the
 * history buttons and the message shown without a backend. One backend, started without the
 * demonstration site, serves the whole file, so projects made in a test, mostly with `call`, are
 * still there in the later ones. The order counts: the first test needs a backend without
 * projects, and the last one expects to find some. Each test has a new browser, which starts in
 * the setup unless `skipSetup` comes before its first visit.
 */
import type { Browser, Page } from "puppeteer-core"
import { afterAll, beforeAll, beforeEach, afterEach, expect, test } from "vitest"
import { buildChanged } from "#tools/build.ts"
import { startDemoBackend, type DemoBackend } from "./harness/demoBackend.ts"
import { openPages, openWindow, visit } from "./harness/pages.ts"

let backend: DemoBackend
let browser: Browser
let page: Page

beforeAll(async () => {
  await buildChanged()
  // The given environment is applied last, so this empty value replaces the `1` that the harness
  // sets.
  backend = await startDemoBackend({ ORVEL_DEMO: "" })
})
afterAll(() => backend?.stop())

beforeEach(async () => {
  ;({ browser, page } = await openPages({ backendPort: backend.port }))
})
afterEach(() => browser?.close())

/**
 * Decoded, so that an address can be compared as it is read.
 */
const hash = () => page.evaluate(() => decodeURIComponent(location.hash))
const press = (text: string) => page.locator(`::-p-aria(${text}[role="button"])`).click()
const shows = (text: string) => page.waitForSelector(`::-p-text(${text})`)
const activeProject = () => page.$eval("[data-testid=projet-global]", (selector) => selector.textContent)

async function call(method: string, path: string, body?: object): Promise<Record<string, string>> {
  // The request leaves from the test and not from the page, which therefore doesn't learn of the
  // change by itself. The `origin` is one of those that the harness allows.
  const response = await fetch(`http://127.0.0.1:${backend.port}${path}`, {
    method,
    headers: { "content-type": "application/json", origin: `http://localhost:${backend.port}` },
    body: body && JSON.stringify(body),
  })
  if (!response.ok) throw new Error(`${method} ${path} : ${response.status}`)
  // A 204 has no body, and `json()` would throw on it.
  return response.status === 204 ? {} : ((await response.json()) as Record<string, string>)
}

/** As after the first start. */
async function skipSetup(of: Page = page): Promise<void> {
  await of.evaluateOnNewDocument(() => {
    localStorage.setItem("orvel_setup_completed:local-owner", "1")
    localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
  })
}

test("a first start leads through the setup to a first project", async () => {
  // Any page would do here: before the setup is done, the planning gives way to `#/demarrage`.
  await visit(page, "/planning")
  await expect.poll(hash).toBe("#/demarrage")
  await press("Commencer la configuration →")
  await press("Suivant →")
  await page.locator("input[type=checkbox]").click()
  await press("Suivant →")
  await shows("Étape 4 / 4")
  await press("Passer")
  await shows("Créez votre premier projet pour commencer.")
  await press("+ Nouveau projet")
  // Typed without a click, so the form has to put the focus in its first field.
  await page.keyboard.type("Halle des sports")
  await page.keyboard.press("Enter")
  await page.waitForFunction(() => location.hash.startsWith("#/projets/"))
  await page.waitForSelector("[data-testid=projet-global]")
  await expect.poll(activeProject).toContain("Halle des sports")
})

test("a reload, another window and the sider stay on the project; archived, it makes way for another", async () => {
  const { id } = await call("POST", "/api/moex/projects", { name: "École" })
  await call("POST", "/api/moex/projects", { name: "Passerelle" })
  await skipSetup()
  await visit(page, `/projets/${id}`)
  // The list of projects has no id in its address. The project visited just before must remain the
  // current one.
  await visit(page, "/projets")
  await expect.poll(activeProject).toContain("École")
  await page.reload()
  await page.waitForSelector("[data-testid=projet-global]")
  await expect.poll(activeProject).toContain("École")

  const second = await openWindow(browser, { backendPort: backend.port })
  await visit(second, "/taches")
  // The address visited names no project; the window adds `?projectId=` with the current one by
  // itself.
  await second.waitForFunction((query) => location.hash.endsWith(query), {}, `?projectId=${id}`)
  await second.close()

  await call("PATCH", `/api/moex/projects/${id}`, { archived: true })
  // The project was archived behind the page's back, and this event makes it read the projects
  // again.
  await page.evaluate(() => window.dispatchEvent(new Event("orvel:projets-changes")))
  await page.waitForFunction(
    () => !document.querySelector("[data-testid=projet-global]")!.textContent!.includes("École"),
  )
  expect(await page.$$eval(".project-card", (cards) => cards.map((card) => card.textContent))).not.toContain(
    expect.stringContaining("École"),
  )
  // An address that names the archived project gets an explanation, and not another project.
  await visit(page, `/memoire/${id}`)
  await shows("Ce projet est archivé ou n’est plus accessible.")
})

test("back and forward go through the pages visited, one at a time", async () => {
  await skipSetup()
  await visit(page, "/projets")
  // The history is now `/projets`, `/operations`, `/settings/profil`, `/projets`. Two steps back
  // lead to `/operations`, and two forward to the end again.
  for (const place of ["/operations", "/settings/profil", "/projets"]) await visit(page, place)
  const goes = async (way: string, place: string) => {
    await page.click(`.app-titlebar [aria-label=${way}]`)
    // Compares the whole address, so a button that went two steps at once would fail.
    await page.waitForFunction((expected) => location.hash === `#${expected}`, {}, place)
  }
  await goes("Retour", "/settings/profil")
  await goes("Retour", "/operations")
  await goes("Suivant", "/settings/profil")
  await goes("Suivant", "/projets")
})

test("the keyboard alone changes the project, and the module stays", async () => {
  // This route puts the new record under `operation`, where `call` promises plain texts; hence the
  // cast.
  const { operation } = (await call("POST", "/api/operation", {
    operation: { nom: "Médiathèque", localisation: "Nantes", typologie: "TERTIAIRE" },
  })) as unknown as { operation: { id: string } }
  const { id } = await call("POST", "/api/moex/projects", { name: "Gymnase" })
  await skipSetup()
  await visit(page, `/courrier?operation=${id}&onglet=envois&autre=1`)
  await shows("Renseignez la fiche de ce projet")

  const focused = () => page.evaluate(() => document.activeElement!.getAttribute("aria-label"))
  await page.focus("[data-testid=projet-global]")
  await page.keyboard.press("Enter")
  await expect.poll(focused).toBe("Rechercher un projet")
  await page.keyboard.press("Escape")
  // Escape gives the focus back to the selector, whose label names the current project. Without
  // that, the next Enter would open nothing.
  await expect.poll(focused).toBe("Changer de projet : Gymnase")
  await page.keyboard.press("Enter")
  await expect.poll(focused).toBe("Rechercher un projet")
  // Written without accents or capital, and still finds `Médiathèque`.
  await page.keyboard.type("mediath")
  await page.keyboard.press("ArrowDown")
  await page.keyboard.press("Enter")
  await page.waitForFunction((chosen) => location.hash.includes(chosen), {}, operation.id)
  // Only `operation` changes and `onglet` stays, while `autre`, which was in the first address, is
  // dropped.
  await expect.poll(hash).toBe(`#/courrier?operation=${operation.id}&onglet=envois`)
})

test("a module asks for the site sheet, then opens on the same project", async () => {
  const { id } = await call("POST", "/api/moex/projects", { name: "Crèche" })
  await skipSetup()
  await visit(page, `/planning?operation=${id}`)
  await page.locator("::-p-text(Renseigner la fiche →)").click()
  await press("Enregistrer la fiche")
  await shows("Nom et localisation requis.")
  // The message asks for a name and a place, yet filling in the place is enough: the name comes
  // from the project.
  await page.locator("[placeholder='Ville et département']").fill("Angers (49)")
  await press("Enregistrer la fiche")
  await page.waitForFunction((project) => location.hash === `#/projets/${project}`, {}, id)
  // The same address as before, which asked for the sheet the first time, now opens the module on
  // the project.
  await visit(page, `/planning?operation=${id}`)
  await page.waitForSelector(`.project-surface[data-projet="${id}"]`)
})

test("without the backend, the window says so and finds its projects again", async () => {
  await skipSetup()
  // Only the browser is cut off; the backend keeps running with its projects.
  await page.setOfflineMode(true)
  await visit(page, "/projets")
  await shows("Orvel n’arrive pas à joindre le serveur.")
  await page.setOfflineMode(false)
  await press("Réessayer")
  // This test creates no project, so the card is one that the earlier tests left.
  await page.waitForSelector(".project-card")
})
