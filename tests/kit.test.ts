/*
 * Tries the example pages of the interface's components in a headless browser, above all how
 * windows, questions, lists, menus and rows treat the focus, the keys and clicks. One page serves
 * all the tests, so each begins with `show`, which reloads it and leaves nothing open from the
 * test before. The small helpers read the page as it is at that moment; `expect.poll` repeats them
 * where the page needs time to react.
 */
import type { Browser, Page } from "puppeteer-core"
import { afterAll, beforeAll, expect, test } from "vitest"
import { buildExamples } from "#tools/build.ts"
import { openPages, visit } from "./harness/pages.ts"

let browser: Browser
let page: Page

beforeAll(async () => {
  await buildExamples()
  // Nothing listens there: the examples need no backend.
  ;({ browser, page } = await openPages({ backendPort: 9 }))
  await page.evaluateOnNewDocument(() => {
    localStorage.setItem("orvel_setup_completed:local-owner", "1")
    localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
  })
})
afterAll(() => browser?.close())

const WINDOW = "[role=dialog][aria-modal=true]"

/**
 * `visit` changes just the hash when the examples are already loaded, which would keep the state
 * of the test before; the reload clears it. The last wait holds until an example is drawn.
 */
async function show(part: string): Promise<void> {
  await visit(page, `/kit?partie=${part}`, "examples")
  await page.reload()
  await page.waitForSelector(".kit-exemples .inner")
}

/**
 * Compares the whole text of the button, with its spaces tidied, so a part of the label finds
 * nothing.
 */
const press = (text: string) => page.locator(`::-p-xpath(//button[normalize-space()="${text}"])`).click()
const count = async (selector: string) => (await page.$$(selector)).length
const focused = () =>
  page.evaluate(() => {
    const element = document.activeElement!
    // The label goes before the text, so an icon button is known by its name. An element with
    // neither, such as an unlabelled `input`, gives its tag, `INPUT`.
    return element.getAttribute("aria-label") ?? (element.textContent || element.tagName)
  })
/** After the last control the focus is on the document itself, before it comes round to the first. */
const isPageReached = () =>
  page.evaluate(
    (within) => !document.activeElement!.matches("body") && !document.activeElement!.closest(within),
    WINDOW,
  )

test("a window keeps the focus and the clicks, asks before it loses text, and gives the focus back", async () => {
  await show("formulaires")
  await press("Modifier le marché")
  await page.waitForSelector(WINDOW)
  await page.waitForFunction(() => document.activeElement!.matches("select"))
  // Checked after each Tab and not just at the end, or a focus that slipped out and came back
  // would pass unseen.
  for (let step = 0; step < 14; step++) {
    await page.keyboard.press("Tab")
    expect(await isPageReached()).toBe(false)
  }
  // Script can put the focus where Tab would not lead. The next check doesn't poll, so the focus
  // must not stay there even for a moment.
  await page.evaluate(() => document.querySelector<HTMLElement>(".dec button")!.focus())
  expect(await isPageReached()).toBe(false)
  // Asks the browser what lies on top at three points: near two opposite corners and at the left
  // side. Finding the overlay there means that a click can't reach the page beneath.
  const covered = await page.evaluate(() =>
    [
      [5, 5],
      [30, 300],
      [innerWidth - 5, innerHeight - 5],
    ].every(([x, y]) => document.elementFromPoint(x!, y!)!.matches(".ffin-overlay")),
  )
  expect(covered).toBe(true)

  await page.locator(`${WINDOW} textarea`).click()
  // A single character is enough to give the window something to lose, so Escape must ask instead
  // of closing.
  await page.keyboard.type("!")
  await page.keyboard.press("Escape")
  await expect.poll(focused).toBe("Continuer la saisie")
  // Enter presses the focused button, which goes on with the text. The caret must then be back
  // where it was: the field ends in `!?` only if the second character lands right after the first.
  await page.keyboard.press("Enter")
  await page.keyboard.type("?")
  expect(await page.$eval(`${WINDOW} textarea`, ({ value }) => value.slice(-2))).toBe("!?")
  // The text is still there, so the first Escape must bring the question back and the second must
  // close the window.
  await page.keyboard.press("Escape")
  await page.keyboard.press("Escape")
  await expect.poll(() => count(WINDOW)).toBe(0)
  await expect.poll(focused).toBe("Modifier le marché")
})

test("a text selected up to the backdrop does not close its window; a click there does", async () => {
  await show("formulaires")
  await press("Consulter les pièces")
  const text = (await (await page.waitForSelector(`${WINDOW} p`))!.boundingBox())!
  // Pressed on the text and let go on the backdrop. The browser sends such a click to an ancestor
  // common to both places, so its target alone doesn't tell that the press began inside the
  // window.
  await page.mouse.move(text.x + 20, text.y + 8)
  await page.mouse.down()
  await page.mouse.move(20, 400)
  await page.mouse.up()
  expect(await count(WINDOW)).toBe(1)
  await page.mouse.click(20, 400)
  await expect.poll(() => count(WINDOW)).toBe(0)
})

test("a question over a window takes the keys, and Escape refuses it alone", async () => {
  await show("formulaires")
  await press("Consulter les pièces")
  await press("Supprimer une pièce")
  await page.waitForSelector("[data-testid=confirmation]")
  // The focus begins on the refusal, so that a hasty Enter deletes nothing.
  await expect.poll(focused).toBe("Annuler")
  // Pressing its text takes the focus off the buttons.
  await page.locator(".fconf-titre").click()
  // No button has the focus now, yet Escape must still reach the question, and not the window
  // under it.
  await page.keyboard.press("Escape")
  await expect.poll(() => count("[data-testid=confirmation]")).toBe(0)
  expect(await count(WINDOW)).toBe(1)
  await expect.poll(focused).toBe("Supprimer une pièce")

  await press("Supprimer une pièce")
  // A click beside the question refuses it too, and must not go through to the window below.
  await page.mouse.click(8, 8)
  await expect.poll(() => count("[data-testid=confirmation]")).toBe(0)
  expect(await count(WINDOW)).toBe(1)
  await expect.poll(focused).toBe("Supprimer une pièce")

  await press("Supprimer une pièce")
  await page.locator("[data-testid=confirmation-oui]").click()
  const toast = await page.waitForSelector(".ffin-toast")
  expect(await toast!.evaluate(({ textContent }) => textContent)).toBe("Pièce supprimée.")
})

test("Escape closes the list opened in a window before the window itself", async () => {
  await show("composants")
  await press("Choisir un lot")
  await page.locator(`${WINDOW} .ant-select`).click()
  await page.waitForSelector(".ant-select-item-option", { visible: true })
  await page.keyboard.press("Escape")
  expect(await count(WINDOW)).toBe(1)
  // Waits until the list is gone, so that the second Escape is meant for the window.
  await page.waitForSelector(".ant-select-dropdown", { hidden: true })
  await page.keyboard.press("Escape")
  await expect.poll(() => count(WINDOW)).toBe(0)
})

test("the menu of a row leaves the row closed and is never cut", async () => {
  await show("page")
  const lastMenu = "[data-testid=exemple-menu-s6]"
  await page.locator(lastMenu).click()
  await page.waitForSelector("[role=menu]")
  // Looks 9 pixels inside two opposite corners. If a container or the edge of the screen cut the
  // menu there, another element or null would come back, and `contains` would give false.
  const fits = await page.$eval("[role=menu]", (menu) => {
    const { left, top, right, bottom } = menu.getBoundingClientRect()
    const corners = [
      [left + 9, top + 9],
      [right - 9, bottom - 9],
    ]
    return corners.every(([x, y]) => menu.contains(document.elementFromPoint(x!, y!)))
  })
  expect(fits).toBe(true)
  await expect.poll(focused).toBe("Voir le certificat")
  await page.keyboard.press("Escape")
  await expect.poll(() => count("[role=menu]")).toBe(0)
  // Closing by Escape returns the focus to the button that opened the menu, known here by its
  // text.
  await expect.poll(focused).toBe("⋯")
  // The button lies in a row that opens by itself; using the menu must not have opened it.
  expect(await count("tr.detail")).toBe(0)
})

test("a row opens with the keyboard and lets the keys of its fields alone", async () => {
  await show("page")
  await page.focus("[data-row=s1]")
  // Climbs to the nearest ancestor that has more content than height and doesn't let it overflow
  // visibly: the one that Space would scroll. A handle is kept because an element can't be
  // returned to the test as a value. Without such an ancestor the loop throws.
  const scroller = await page.evaluateHandle(() => {
    let element = document.querySelector("[data-row=s1]")!.parentElement!
    while (element.scrollHeight <= element.clientHeight || getComputedStyle(element).overflowY === "visible")
      element = element.parentElement!
    return element
  })
  const scrolled = () => scroller.evaluate(({ scrollTop }) => scrollTop)
  const before = await scrolled()
  await page.keyboard.press("Space")
  await expect.poll(() => count("tr.detail")).toBe(1)
  // Space scrolls by default, so an unchanged position shows that the row used the key for itself.
  expect(await scrolled()).toBe(before)
  await page.locator("tr.detail input").click()
  // The text contains a space and Enter follows. Had the row taken either key, the space would be
  // missing, or the row would have closed and its field with it.
  await page.keyboard.type("à revoir")
  await page.keyboard.press("Enter")
  expect(await page.$eval("tr.detail input", ({ value }) => value)).toBe("à revoir")
})
