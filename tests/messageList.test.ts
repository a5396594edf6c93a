/*
 * Checks the conversation list in a real browser against a demo backend: following an answer,
 * keeping the reader's place, searching, saving a document, viewing images and quoting. The
 * backend and its three conversations are set up once for the whole run, while each test opens a
 * browser of its own and so starts with a fresh page and a fresh count of `livraisons`. A test
 * calls `open` first, then acts through `say`, `wheel` or the page's controls, and measures the
 * result with `place` or waits for text with `shows`.
 */
import type { Browser, CDPSession, Page } from "puppeteer-core"
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from "vitest"
import { buildChanged } from "#tools/build.ts"
import { addConversation, longExchange } from "./harness/addConversation.ts"
import { startDemoBackend, type DemoBackend } from "./harness/demoBackend.ts"
import { openPages, visit } from "./harness/pages.ts"

/** The desktop process: the first document cannot be saved, the next ones can. */
const desktop = `
  livraison: {
    livrer: async () =>
      (window.livraisons = (window.livraisons ?? 0) + 1) === 1
        ? { etat: "echec", raison: "le disque est plein" }
        : { etat: "livre", chemin: "/chantier/Notes/Note.docx", octets: 1, sha256: "0" },
  },`

/**
 * Percent-encoding removes the spaces, quotes and angle brackets that would otherwise break the
 * address of a Markdown image.
 */
const IMAGE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="300" height="200"/>')}`

let backend: DemoBackend
let browser: Browser
let page: Page
let input: CDPSession

beforeAll(async () => {
  await buildChanged()
  backend = await startDemoBackend()
  addConversation(backend, "longue", longExchange(400))
  addConversation(backend, "relue", longExchange(400))
  addConversation(backend, "images", [
    { role: "user", contentText: "Montre-moi le voile", contentJson: null, mode: null },
    {
      role: "assistant",
      contentText: `![Voile V12](${IMAGE})\n\nLa fissure est stable.\n\n![Dalle haute](${IMAGE})`,
      contentJson: null,
      mode: "normal",
    },
  ])
})
afterAll(() => backend?.stop())

beforeEach(async () => {
  ;({ browser, page } = await openPages({ backendPort: backend.port, desktop }))
  await page.evaluateOnNewDocument(() => {
    localStorage.setItem("orvel_setup_completed:local-owner", "1")
    localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
  })
  // A session is bound to its page, so it is created again with each one.
  input = await page.createCDPSession()
})
afterEach(() => browser?.close())

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
const shows = (text: string) => page.waitForSelector(`::-p-text(${text})`)
/**
 * The point must lie over the list for the list to scroll. A negative `deltaY` turns back towards
 * older messages.
 */
const wheel = (deltaY: number) =>
  input.send("Input.dispatchMouseEvent", { type: "mouseWheel", x: 700, y: 400, deltaX: 0, deltaY })

/** What was asked of the page is drawn by then. */
const twoFrames = () =>
  page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))))

async function open(conversation: string): Promise<void> {
  await visit(page, `/conversation/${conversation}`)
  await page.waitForSelector(".row-column")
}

async function say(text: string): Promise<void> {
  // `fill` leaves the focus in the textarea, where the Enter key then lands.
  await page.locator("textarea").fill(text)
  await page.keyboard.press("Enter")
}

/** How far the list is from its end, and where its last row begins. */
const place = () =>
  page.$eval(".row-column", (scroller) => ({
    toEnd: Math.round(scroller.scrollHeight - scroller.clientHeight - scroller.scrollTop),
    lastRow: Math.round([...scroller.querySelectorAll(".message-item")].at(-1)!.getBoundingClientRect().top),
  }))

test("a fast answer is followed, until a wheel turn or a key holds the place", async () => {
  await open("longue")
  await say("/scenario long Analyse")
  await shows("Point 3")
  // The answer is still growing while it is measured, so the distance is bounded instead of being
  // zero.
  expect((await place()).toEnd).toBeLessThan(160)

  const gestures = [
    () => wheel(-20),
    async () => {
      // Arrow keys scroll the element that has the focus, hence this step before the key.
      await page.focus(".row-column")
      await page.keyboard.press("ArrowUp")
    },
  ]
  // Each round compares two readings 800 ms apart. The top of the last row must not move while the
  // text grows below it: if `held.toEnd` is 120, `later.toEnd` must exceed 220.
  for (const turnBack of gestures) {
    await turnBack()
    // Lets the scrolling caused by the gesture settle, or the reference reading would be taken in
    // mid-movement.
    await wait(250)
    const held = await place()
    await wait(800)
    const later = await place()
    expect(later.lastRow).toBe(held.lastRow)
    expect(later.toEnd).toBeGreaterThan(held.toEnd + 100)

    // Going back to the end resumes the following, which also puts the list in the state that the
    // next gesture starts from.
    await page.locator("[title='Aller en bas']").click()
    await wait(800)
    expect((await place()).toEnd).toBeLessThan(160)
  }
})

test("what is read moves with the wheel alone, whatever the rows drawn above", async () => {
  await open("relue")
  // The handle refers to the live array in the page, which the frame loop goes on filling after
  // this call returns. `jsonValue` copies it out after the sixty turns.
  const steps = await page.evaluateHandle(() => {
    const steps: number[] = []
    let before = new Map<string, number>()
    const look = () => {
      const list = document.querySelector(".row-column")!.getBoundingClientRect()
      const rows = [...document.querySelectorAll(".message-item")]
        .map((row) => ({ id: row.id, ...row.getBoundingClientRect().toJSON() }))
        .filter(({ top, bottom }) => bottom > list.top && top < list.bottom)
      // Only a row in view in two successive frames gives a step: from 120 to 220 it is 100,
      // whatever was drawn above. Turning back moves rows down, so steps are expected to be
      // positive.
      for (const { id, top } of rows) if (before.has(id)) steps.push(Math.round(top - before.get(id)!))
      // Replaced, not merged: a row that left the view would otherwise be compared with an
      // outdated position when it returns.
      before = new Map(rows.map(({ id, top }) => [id, top]))
      requestAnimationFrame(look)
    }
    requestAnimationFrame(look)
    return steps
  })
  for (let turn = 0; turn < 60; turn++) {
    await wheel(-100)
    await twoFrames()
  }
  // Frames without movement are dropped. Of the others, a step of 199 passes, being 1 away from
  // 200, whereas 150 fails, being 50 away.
  const moved = (await steps.jsonValue()).filter((step) => step !== 0)
  // Without this, a list that never moved would satisfy the next check.
  expect(moved.length).toBeGreaterThan(50)
  // Half pixels are rounded both ways.
  expect(moved.filter((step) => step < 0 || Math.abs(step - Math.round(step / 100) * 100) > 1)).toEqual([])
})

test("a search leads to a message that was far out of sight, and marks it for a moment", async () => {
  await open("longue")
  await page.locator("::-p-aria(Rechercher des messages)").click()
  await page.keyboard.type("Réponse 20")
  await page.locator("[data-result]").click()
  await page.waitForSelector(".highlighted")
  // Overlapping the window is enough, since a row can be taller than the window.
  const isInView = await page.$eval(".highlighted", (row) => {
    const { top, bottom } = row.getBoundingClientRect()
    return row.textContent !== null && top < innerHeight && bottom > 0
  })
  expect(isInView).toBe(true)
  await page.waitForSelector(".highlighted", { hidden: true })
})

test("a document that could not be saved is told, tried again and closed", async () => {
  await open("longue")
  await say("/scenario document Rédige une note")
  await shows("Le document n’a pas été enregistré : le disque est plein")
  await shows("Travail terminé")
  await shows("Le document n’a pas été déposé dans votre dossier.")
  // This makes the second call of `livrer` in this page, the first one that the desktop stub lets
  // succeed.
  await page.locator("::-p-text(Réessayer l’enregistrement)").click()
  await shows("Enregistré :")
  await page.waitForFunction(() => !document.body.textContent!.includes("n’a pas été déposé"))
  await page.locator(".deliverables ::-p-aria(Fermer)").click()
  await page.waitForSelector(".deliverables", { hidden: true })
})

test("the images of a conversation open as one gallery, and a selected passage is answered", async () => {
  await open("images")
  await page.locator(".markdown-shadow >>> img").click()
  // A count of two shows that both images belong to one series although a sentence stands between
  // them.
  await shows("1 / 2")
  // The gallery hears the keys a moment after it is there.
  await wait(200)
  await page.keyboard.press("Escape")
  await page.waitForSelector("::-p-text(1 / 2)", { hidden: true })

  // The first and third paragraphs hold the images, so the second is the sentence. Three clicks
  // select all of it.
  const passage = await page.waitForSelector(".markdown-shadow >>> p:nth-of-type(2)")
  await passage!.click({ count: 3 })
  await page.locator(".reply-button").click()
  await page.waitForFunction(() =>
    document.querySelector(".send-box")!.textContent!.includes("La fissure est stable."),
  )
})
