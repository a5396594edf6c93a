/*
 * Times how long a browser takes to show 5,000 lines of formatted markdown, against the same lines
 * without formatting, on an examples page with a button for each. Every round loads the page anew
 * for either text, and the result is the median of the seven ratios, so one slow round can't
 * decide it.
 */
import type { Page } from "puppeteer-core"
import { openPages, visit } from "#tests/harness/pages.ts"
import { buildExamples } from "../build.ts"

const ROUNDS = 7

/** A text of 5,000 lines, formatted, beside the same text as bare paragraphs. */
export async function measure(): Promise<{ name: string; ratio: number; target: number }[]> {
  await buildExamples()
  const { browser, page } = await openPages({ backendPort: 9, width: 1100 })
  try {
    await page.evaluateOnNewDocument(() => {
      localStorage.setItem("orvel_setup_completed:local-owner", "1")
      localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
    })
    const ratios: number[] = []
    for (let round = 0; round < ROUNDS; round++) {
      const formatted = await firstScreen(page, "Réponse de 5 000 lignes")
      const bare = await firstScreen(page, "Les mêmes lignes, sans mise en forme")
      ratios.push(formatted / bare)
    }
    const ratio = ratios.toSorted((left, right) => left - right)[Math.floor(ROUNDS / 2)]!
    return [{ name: "premier écran de 5 000 lignes de markdown / paragraphes nus", ratio, target: 3 }]
  } finally {
    await browser.close()
  }
}

/** From the press of a button to the frame that shows its text, in a page that has shown none before. */
async function firstScreen(page: Page, button: string): Promise<number> {
  await visit(page, "/kit?partie=ecriture", "examples")
  await page.reload()
  await page.waitForSelector("[data-testid=texte]")
  // Loading still under way would compete with the text for the main thread.
  await page.waitForNetworkIdle({ idleTime: 250 })
  return page.evaluate(async (label) => {
    // The timeout set inside the frame callback fires after that frame has been rendered. The
    // first call lines the clock up with a frame, the second closes the time.
    const painted = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
    // The label has to match exactly; otherwise nothing is found and the click throws.
    const pressed = [...document.querySelectorAll("button")].find(({ textContent }) => textContent === label)!
    await painted()
    const start = performance.now()
    pressed.click()
    await painted()
    const time = performance.now() - start
    const shown = document.querySelector("[data-testid=texte]")!.getBoundingClientRect()
    // A text that ends above the bottom of the window would give the time of less than a full
    // screen, so the run stops instead of reporting it.
    if (shown.bottom < innerHeight) throw new Error(`« ${label} » ne remplit pas l’écran.`)
    return time
  }, button)
}
