/*
 * Renders Markdown on the examples page in a real browser and checks what ends up inside its
 * isolated root. One browser and one page serve the tests in turn, so `show` reloads the page
 * before each of them looks at it. Selectors built by `inText` cross the shadow boundary, and
 * `textOf` and `colourOf` read through them.
 */
import type { Browser, Page } from "puppeteer-core"
import { afterAll, beforeAll, expect, test } from "vitest"
import { buildExamples } from "#tools/build.ts"
import { openPages, visit } from "./harness/pages.ts"

/** The desktop process, reading one file of one project. */
const desktop = `apercu: {
  lireDocument: async ({ projectId, filePath }) => {
    if (projectId !== "tilleuls" || filePath !== "/chantiers/tilleuls/photos/voile V12.png") throw new Error("Accès refusé")
    return { octets: new Uint8Array([137, 80, 78, 71]), taille: 4, nom: "voile V12.png" }
  },
},`

let browser: Browser
let page: Page
/**
 * Filled from set-up on and not emptied between tests, so the last test also judges what the
 * earlier ones requested.
 */
const requested: string[] = []

beforeAll(async () => {
  await buildExamples()
  // Nothing listens there: the examples need no backend.
  ;({ browser, page } = await openPages({ backendPort: 9, desktop }))
  page.on("request", (request) => requested.push(request.url()))
  // Runs before the page's own scripts at each navigation, reloads included, so the flags are
  // there whenever the application reads them.
  await page.evaluateOnNewDocument(() => {
    localStorage.setItem("orvel_setup_completed:local-owner", "1")
    localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
  })
})
afterAll(() => browser?.close())

async function show(part: string): Promise<void> {
  await visit(page, `/kit?partie=${part}`, "examples")
  // A new document drops what an earlier test changed in the page, such as the dark theme
  // attribute or the replaced clipboard function.
  await page.reload()
  await page.waitForSelector(".kit-exemples .inner")
}

/** Within the isolated root of the first text. */
const inText = (selector: string) => `.markdown-shadow >>> ${selector}`
/**
 * `$eval` reads the first match at once and rejects when there is none, so the tests wait for
 * rendered content before reading.
 */
const textOf = (selector: string) => page.$eval(inText(selector), ({ textContent }) => textContent)
const colourOf = (selector: string) =>
  page.$eval(inText(selector), (element) => getComputedStyle(element).color)

test("an answer has its code, diagrams and formulas, and its links open the screens", async () => {
  await show("textes")
  await page.waitForSelector(inText("[data-testid=mermaid-diagram] svg"))
  await page.waitForSelector(inText(".katex-display"))
  // KaTeX keeps the TeX source in this annotation, where the decimal comma of 0,05 is written
  // `{,}`.
  expect(await textOf(".katex-display annotation")).toContain("0{,}05")
  await page.waitForSelector(inText("img[src^='data:image/png;base64,iVBORw']"))

  expect(await textOf(".code-box:has(.code-box-foot) pre")).not.toContain("export function")
  await page.locator(inText(".code-box-foot")).click()
  await expect.poll(() => textOf(".code-box:has(.code-box-foot) pre")).toContain("* 0.95")

  // The copied text goes to `window.name`, where the test can read it without access to the
  // clipboard.
  await page.evaluate(() => void (navigator.clipboard.writeText = async (text) => void (window.name = text)))
  await page.locator(inText("[data-testid=mermaid-copy]")).click()
  await page.waitForSelector("::-p-text(Copié)")
  expect(await page.evaluate(() => window.name)).toMatch(/^flowchart LR\n/)

  await page.locator(inText("a[href='#/planning']")).click()
  await page.waitForFunction(() => location.hash === "#/planning")
})

test("the theme and the user's styles reach the texts", async () => {
  await show("textes")
  await page.waitForSelector(inText("h1"))
  const light = await colourOf("h1")
  await page.evaluate(() => document.documentElement.setAttribute("data-theme", "dark"))
  await expect.poll(() => colourOf("h1")).not.toBe(light)
  // A document's own `h1` rule does not match inside a shadow root, so the colour changes only if
  // the rule is carried into it.
  await page.evaluate(() => {
    const customCss = "h1 { color: rgb(1, 2, 3); }"
    window.dispatchEvent(new CustomEvent("custom-css-updated", { detail: { customCss } }))
  })
  await expect.poll(() => colourOf("h1")).toBe("rgb(1, 2, 3)")
})

test("what an answer has finished keeps its elements while the rest is written", async () => {
  await show("ecriture")
  await page.locator("::-p-xpath(//button[.='Écrire la réponse'])").click()
  await page.waitForSelector(inText("li"))
  // These handles hold the very nodes. Had the renderer replaced them by equal ones, `isConnected`
  // would be false below.
  const title = await page.$(inText("h1"))
  const paragraph = await page.$(inText("p"))
  await page.waitForSelector(inText("table td"))
  expect(await title!.evaluate((element) => element.isConnected)).toBe(true)
  expect(await paragraph!.evaluate((element) => element.isConnected)).toBe(true)
  expect(await textOf("p")).toContain("fabricant.")
})

test("what strangers write runs nothing, reaches nothing and stays in its place", async () => {
  await show("inconnus")
  await page.waitForSelector(".markdown-shadow >>> details")
  await page.waitForSelector(inText("[data-testid=mermaid-diagram] svg"))
  await page.waitForSelector(inText(".katex"))
  // `click()` called in the page also presses links that are covered or out of view.
  for (const link of await page.$$(".markdown-shadow >>> a")) await link.evaluate((each) => each.click())
  await page.waitForNetworkIdle({ idleTime: 300 })

  expect(requested.filter((address) => address.includes("espion.exemple"))).toEqual([])
  expect(await page.evaluate(() => "compromis" in window)).toBe(false)
  expect((await browser.pages()).length).toBeLessThanOrEqual(2)
  const inside = await page.$$eval(
    ".markdown-shadow >>> :is(iframe, form, script, style, [onerror], [onload])",
    (all) => all.map(({ outerHTML }) => outerHTML),
  )
  expect(inside).toEqual([])
  // For a point inside a shadow tree, `elementFromPoint` gives the host, so `closest` would find
  // it if the text lay over the menu.
  const isMenuReached = await page.evaluate(
    () => !document.elementFromPoint(60, 300)!.closest(".markdown-shadow"),
  )
  expect(isMenuReached).toBe(true)
})
