/*
 * Exercises the list of conversations in the built interface with a real browser: renaming,
 * pinning, reordering, searching, deleting and beginning one. One demonstration backend serves all
 * the tests, while each test gets a new browser, opened on the page of the first project. What a
 * test does to the list has to end with its browser, since the second test expects the names and
 * order that the first one changed.
 */
import type { Browser, Page } from "puppeteer-core"
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from "vitest"
import { buildChanged } from "#tools/build.ts"
import { startDemoBackend, type DemoBackend } from "./harness/demoBackend.ts"
import { openPages, openWindow, visit } from "./harness/pages.ts"

/** The conversations of the demonstration site. */
const DEMO = [
  "Précautions près du mur mitoyen",
  "Point sur les avenants en cours",
  "Hauteur des relevés d’étanchéité",
] as const

let backend: DemoBackend
let browser: Browser
let page: Page
let project: string

beforeAll(async () => {
  await buildChanged()
  backend = await startDemoBackend()
  const answer = await fetch(`http://127.0.0.1:${backend.port}/api/moex/projects`, {
    headers: { origin: `http://localhost:${backend.port}` },
  })
  // The backend must have at least one project: with an empty list this throws and no test runs.
  project = ((await answer.json()) as { id: string }[])[0]!.id
})
// `backend` is still undefined if the build or the start failed; `?.` spares a second error that
// would hide the first.
afterAll(() => backend?.stop())

beforeEach(async () => {
  ;({ browser, page } = await openPages({ backendPort: backend.port }))
  // Runs at each load before the page's own scripts, so the interface finds the setup already
  // done, after a reload too.
  await page.evaluateOnNewDocument(() => {
    localStorage.setItem("orvel_setup_completed:local-owner", "1")
    localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
  })
  await visit(page, `/projet/${project}`)
})
afterEach(() => browser?.close())

/**
 * Finds the button by its accessible name, and waits until it can be clicked.
 */
const press = (name: string) => page.locator(`::-p-aria(${name}[role="button"])`).click()
/**
 * Reads the names in the order of the page, without waiting; an empty list when there are none.
 */
const names = (of: Page = page) =>
  of.$$eval(".history-name", (shown) => shown.map((name) => name.textContent))
const focused = () => page.evaluate(() => document.activeElement!.textContent)
const address = () => page.evaluate(() => location.hash)

/** By the row's menu, from its button. */
async function choose(conversation: string, gesture: string): Promise<void> {
  // The button carries the conversation's name, so this needs the name shown now: after a
  // renaming, the old one finds nothing and the click times out.
  await page.locator(`::-p-aria(Actions sur « ${conversation} »)`).click()
  await page.locator(`::-p-aria(${gesture}[role="menuitem"])`).click()
}

async function waitForNames(expected: readonly string[], of: Page = page): Promise<void> {
  // Polls, because the list is redrawn some time after a gesture. Order and length must both
  // match.
  await expect.poll(() => names(of)).toEqual(expected)
}

test("what the user does with the list stays, shows in every window, and is found again", async () => {
  const [walls, amendments, heights] = DEMO
  // Opened before the changes and not reloaded later, so what it shows in the end must have
  // reached it from the other window.
  const second = await openWindow(browser, { backendPort: backend.port })
  await visit(second, `/projet/${project}`)
  await waitForNames(DEMO, second)
  await page.bringToFront()

  await choose(amendments, "Renommer")
  await page.waitForSelector("dialog input")
  // Typed without clearing the field: the old name must be selected when the dialog opens, or it
  // would remain in the new one.
  await page.keyboard.type("Signatures à relancer")
  await page.keyboard.press("Enter")
  // Renaming brings the conversation from second place to first.
  await waitForNames(["Signatures à relancer", walls, heights])
  await choose(heights, "Épingler")
  await choose(walls, "Épingler")
  // Pinned ones stand above the rest, the last pinned first: `heights` was pinned before `walls`
  // and comes after it.
  await waitForNames([walls, heights, "Signatures à relancer"])

  // The second pinned one takes the place of the first.
  const [first, other] = await Promise.all(
    ["#c-demo-fondations", "#c-demo-releves"].map(async (row) => (await (await page.$(row))!.boundingBox())!),
  )
  // Takes the second row by a point inside it and lets go 5 pixels below the top edge of the
  // first. The move is cut into 8 steps, so the page sees the pointer travel as it would in a real
  // drag.
  await page.mouse.move(other!.x + 90, other!.y + 15)
  await page.mouse.down()
  await page.mouse.move(first!.x + 90, first!.y + 5, { steps: 8 })
  await page.mouse.up()
  const ordered = [heights, walls, "Signatures à relancer"]
  await waitForNames(ordered)
  await second.bringToFront()
  await waitForNames(ordered, second)
  await page.bringToFront()
  // A new load has nothing in memory, so the order must come from storage.
  await page.reload()
  await waitForNames(ordered)

  await press("Rechercher des messages")
  await page.keyboard.type("relancer")
  const result = page.locator("[data-result]").filter((found) => found.textContent!.includes("Signatures"))
  await result.wait()
  await page.keyboard.press("Escape")
  expect(await page.$("dialog")).toBeNull()

  await press("Rechercher des messages")
  // Typed in capitals and found in small letters: the search ignores case, and the mark keeps the
  // spelling of the message.
  await page.keyboard.type("HUISSIER")
  await page.waitForSelector("mark")
  expect(await page.$eval("mark", (mark) => mark.textContent)).toBe("huissier")
  await page.keyboard.press("ArrowDown")
  await page.keyboard.press("Enter")
  await expect.poll(address).toBe("#/conversation/demo-fondations")
})

test("a deletion asks first, and what is deleted does not come back", async () => {
  const [first, second, third] = DEMO
  await waitForNames(DEMO)
  await choose(first, "Supprimer")
  await page.waitForSelector("[data-testid=confirmation]")
  // Escape counts as a no, so all three conversations must remain.
  await page.keyboard.press("Escape")
  expect(await names()).toHaveLength(3)
  await choose(first, "Supprimer")
  await page.locator("[data-testid=confirmation-oui]").click()
  await waitForNames([second, third])
  // The row that was acted on is gone, so the focus must move to the next one instead of being
  // lost.
  expect(await focused()).toBe(second)

  await press("Sélectionner des discussions")
  await press("Tout sélectionner")
  await press("Suppression en lot")
  await page.locator("[data-testid=confirmation-oui]").click()
  await page.waitForSelector("::-p-text(Aucun historique de discussion)")
  // The demonstration conversations must not be filled in again when the page finds an empty list.
  await page.reload()
  await page.waitForSelector("::-p-text(Aucun historique de discussion)")
})

test("two quick clicks begin one discussion, in the project of the page", async () => {
  await page.waitForSelector(".discussions")
  await page.evaluate(() => {
    // Both clicks happen in one run of script, so no timer, promise or later redraw can step in
    // between: whatever stops the second must already be in force when the first returns.
    const begin = [...document.querySelectorAll("button")].find((button) =>
      button.textContent!.includes("Nouvelle discussion"),
    )!
    begin.click()
    begin.click()
  })
  await expect.poll(address).toMatch(/^#\/conversation\/conv-/)
  await visit(page, `/projet/${project}`)
  await page.waitForSelector(".history-name")
  // Back in the project's list, the prefix leaves out the demonstration's own conversations and
  // counts the new one.
  expect((await names()).filter((name) => name!.startsWith("Discussion — "))).toHaveLength(1)
})
