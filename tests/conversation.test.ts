/*
 * Writes, queues, stops and resends messages in a real browser, against a backend filled with the
 * demonstration site. The backend serves the whole file and keeps the conversations of earlier
 * tests, while each test gets a new browser, opened on a new conversation of the first project.
 * The helpers act on the current `page`, and `say` types wherever the focus is, so a test has to
 * wait for the right box before it writes. The second word of a `/scenario` message differs from
 * test to test, with the kind of answer that the test waits for.
 */
import type { Browser, Page } from "puppeteer-core"
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from "vitest"
import { buildChanged } from "#tools/build.ts"
import { startDemoBackend, type DemoBackend } from "./harness/demoBackend.ts"
import { openPages, visit } from "./harness/pages.ts"

/** The desktop process: the PDF files lie on the disk, and documents are saved there. */
const desktop = `
  getPathForFile: async (file) => (file.name.endsWith(".pdf") ? "/chantier/" + file.name : null),
  livraison: {
    livrer: async () => ({ etat: "livre", chemin: "/livrables/Note sur les relevés.docx", octets: 1, sha256: "0" }),
  },`

/**
 * Started once, as it is slow to start; `browser` and `page` are replaced before each test.
 */
let backend: DemoBackend
let browser: Browser
let page: Page

beforeAll(async () => {
  await buildChanged()
  backend = await startDemoBackend()
})
// `backend` is still undefined if the build or the start failed; the `?.` keeps a second error
// from joining the first.
afterAll(() => backend?.stop())

beforeEach(async () => {
  ;({ browser, page } = await openPages({ backendPort: backend.port, desktop }))
  // Runs in each new document ahead of the page's own scripts, so it has to be registered before
  // the first visit, and it holds after a reload too.
  await page.evaluateOnNewDocument(() => {
    localStorage.setItem("orvel_setup_completed:local-owner", "1")
    localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
  })
  await visit(page, "/projets")
  // Opening the project first makes it the current one for the conversation begun in `/guid`.
  await page.locator(".project-card").click()
  await visit(page, "/guid")
  await page.waitForSelector(".new-conversation textarea:focus")
})
afterEach(() => browser?.close())

const shows = (text: string) => page.waitForSelector(`::-p-text(${text})`)
const press = (name: string) => page.locator(`::-p-aria(${name}[role="button"])`).click()
/**
 * Reads the box at once, without waiting. Call it after something that proves that the page has
 * settled.
 */
const written = () => page.$eval(".message-surface textarea", ({ value }) => value)
/** Waits until the user's last message in the list is this one; earlier ones may be out of sight, and not drawn. */
const lastSaid = (text: string) =>
  page.waitForFunction(
    (wanted) => [...document.querySelectorAll(".user-text")].at(-1)?.textContent === wanted,
    {},
    text,
  )
/**
 * Gives an empty list when no message is queued, as `$$eval` also runs when nothing matches.
 */
const waiting = () => page.$$eval(".queued-preview", (rows) => rows.map(({ textContent }) => textContent))

async function say(text: string): Promise<void> {
  await page.keyboard.type(text)
  await page.keyboard.press("Enter")
}

/** As from the file manager. */
async function drop(name: string): Promise<void> {
  await page.$eval(
    ".message-surface",
    (surface, name) => {
      // The file exists only in the page. Whether it has a path is decided by `getPathForFile` in
      // `desktop`: `CCTP.pdf` becomes `/chantier/CCTP.pdf`, while a `.txt` file gets `null`.
      const dataTransfer = new DataTransfer()
      dataTransfer.items.add(new File(["…"], name))
      surface.dispatchEvent(new DragEvent("drop", { bubbles: true, cancelable: true, dataTransfer }))
    },
    name,
  )
  // Without this wait, a message sent right after the drop could leave before its file is
  // attached.
  await page.waitForSelector(`.message-surface .file-chip[title="${name}"]`)
}

test("the first message opens a conversation, with its files, and is answered there", async () => {
  // One file with a path and one without, so that both ways of attaching are tried.
  await drop("CCTP.pdf")
  await drop("Notes de visite.txt")
  await page.keyboard.type("/scenario outils V")
  // Enter ends the composition of an accent, and nothing else.
  const input = await page.createCDPSession()
  // Opens a composition with `^` pending, as a dead key does. The Enter below must not send the
  // message, so the address stays on `#/guid`; `ê` then replaces the accent, and `V`, `ê` and
  // `tures ?` make `Vêtures ?`.
  await input.send("Input.imeSetComposition", { text: "^", selectionStart: 1, selectionEnd: 1 })
  await page.keyboard.press("Enter")
  expect(await page.evaluate(() => location.hash)).toMatch(/^#\/guid/)
  await input.send("Input.insertText", { text: "ê" })
  await say("tures ?")

  // `.send-box` belongs to the conversation, whereas the message was typed in `.new-conversation`:
  // its focus shows that the page has changed.
  await page.waitForSelector(".send-box textarea:focus")
  await lastSaid("/scenario outils Vêtures ?")
  await shows("CCTP.pdf")
  await shows("Notes de visite.txt")
  await shows("Reprendre le joint de l’angle nord.")
  await page.waitForSelector(".send-box ::-p-aria(Envoyer)")
  // The arrows bring the message back, without the paths of its files.
  await page.keyboard.press("ArrowUp")
  expect(await written()).toBe("/scenario outils Vêtures ?")
})

test("a paste joins what is written, wherever the focus is, and can be undone", async () => {
  const paste = (text: string, ...pictures: string[]) =>
    page.evaluate(
      (text, pictures) => {
        const clipboardData = new DataTransfer()
        clipboardData.setData("text/plain", text)
        for (const name of pictures) clipboardData.items.add(new File(["…"], name, { type: "image/png" }))
        // With nothing focused, `activeElement` is the body, and the paste has to find its way to
        // the box from there.
        document.activeElement!.dispatchEvent(
          new ClipboardEvent("paste", { bubbles: true, cancelable: true, clipboardData }),
        )
      },
      text,
      pictures,
    )
  const becomes = (text: string) =>
    page.waitForFunction((wanted) => document.querySelector("textarea")!.value === wanted, {}, text)

  await page.keyboard.type("Lots : ")
  await page.evaluate(() => (document.activeElement as HTMLElement).blur())
  // The line break and the spaces at the end of a paste are dropped, but the space that begins the
  // next one is kept: `03` and ` et 04` give `03 et 04`.
  await paste("03\n  ")
  await becomes("Lots : 03")
  // Cells of a workbook come with a picture of themselves.
  await paste(" et 04", "image.png")
  await becomes("Lots : 03 et 04")
  // A picture without text is refused with a message, unlike the one above, which came with text
  // and was ignored.
  await paste("", "capture.png")
  await shows("Coller une image n’est pas pris en charge")
  // In one step or in two, as quickly as the browser saw them come.
  while ((await written()).length > "Lots : ".length) {
    await page.keyboard.down("Control")
    await page.keyboard.press("z")
    await page.keyboard.up("Control")
  }
  // The loop stops at seven characters or fewer. An undo that also took typed text would end it
  // too, and fail here.
  expect(await written()).toBe("Lots : ")
})

test("a question is answered by its form, which keeps what could not leave", async () => {
  await say("/scenario question Analyse")
  await page.locator("::-p-text(Lot 03 – Toiture)").click()
  await page.setOfflineMode(true)
  await press("Confirmer")
  await shows("La réponse n’a pas été envoyée.")
  await page.setOfflineMode(false)
  // Nothing is chosen again before this second press, so the form must have kept the answer
  // through the failure.
  await press("Confirmer")
  await lastSaid("Quel lot faut-il analyser ?\nLot 03 – Toiture")
  expect(await page.$("::-p-text(Précisions demandées)")).toBeNull()
})

test("a document that the agent writes goes to the user's folder", async () => {
  await say("/scenario document Rédige une note")
  // No file is written: `livrer` in `desktop` merely answers that the document was saved, under
  // the name awaited next.
  await shows("Enregistré :")
  await shows("Note sur les relevés.docx")
})

test("messages typed during an answer wait for it; stopping it lets the next one leave", async () => {
  await say("/scenario long Analyse")
  // The second point shows that the answer is under way, so the next messages have to queue.
  await shows("Point 2")
  await say("/scenario texte Ensuite")
  await say("Enfin")
  expect(await waiting()).toEqual(["/scenario texte Ensuite", "Enfin"])

  // The last one comes back into the box.
  await page.locator(".queued-commands li:last-child ::-p-aria(Plus d'actions)").click()
  await page.locator("::-p-text(Modifier)").click()
  await page.waitForSelector(".send-box textarea:focus")
  expect([await written(), await waiting()]).toEqual(["Enfin", ["/scenario texte Ensuite"]])
  // Five letters, five presses: the box is empty again, and the queued message is the only one
  // left to leave.
  for (const _ of "Enfin") await page.keyboard.press("Backspace")

  await press("Arrêter")
  await shows("Travail arrêté à votre demande.")
  await lastSaid("/scenario texte Ensuite")
  expect(await waiting()).toEqual([])
})

test("a reload in the middle of an answer loses nothing", async () => {
  await say("/scenario long Analyse")
  await shows("Point 2")
  await say("/scenario texte Ensuite")
  await drop("plan.pdf")
  // Three things are pending at the reload: a queued message, an attached file and an unfinished
  // text. The first must be sent, the other two must still be in the box.
  await page.keyboard.type("Pas fini")
  await page.reload()

  await shows("/scenario long Analyse")
  // The answer that the reload interrupted ends like one that the user stopped, after which the
  // queued message leaves by itself.
  await shows("Travail arrêté à votre demande.")
  await lastSaid("/scenario texte Ensuite")
  expect(await written()).toBe("Pas fini")
  expect(await page.$(".message-surface .file-chip[title='plan.pdf']")).not.toBeNull()
})

test("what cannot leave comes back with its files, and leaves once the service answers again", async () => {
  await say("/scenario texte Bonjour")
  await shows("Reprendre le joint de l’angle nord.")
  await page.waitForSelector(".send-box ::-p-aria(Envoyer)")
  await page.setOfflineMode(true)
  await drop("plan.pdf")
  await say("/scenario texte Compare")
  await shows("Envoi impossible")
  expect(await written()).toBe("/scenario texte Compare")
  // The message that failed is back in the box and must not stand in the list as well, so the last
  // one there is still the earlier one.
  await lastSaid("/scenario texte Bonjour")
  expect(await page.$(".message-surface .file-chip[title='plan.pdf']")).not.toBeNull()

  await page.reload()
  await shows("Orvel n’arrive pas à joindre le serveur.")
  await page.setOfflineMode(false)
  await shows("/scenario texte Bonjour")
  await page.focus(".send-box textarea")
  // Nothing is typed again: Enter sends the text that was kept through the failure and the reload.
  await page.keyboard.press("Enter")
  await lastSaid("/scenario texte Compare")
  expect(await written()).toBe("")
})
