/*
 * Runs the application twice on one profile folder and checks that the second run still reads what
 * the first run's page put in localStorage, including a value written only as the page was
 * leaving.
 */
import { mkdtempSync, rmSync } from "node:fs"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { afterAll, expect, test } from "vitest"
import { evaluate, startTestApplication } from "../testing/chromiumTestApplication.ts"

const userData = mkdtempSync(join(tmpdir(), "orvel-donnees-"))
afterAll(() => rmSync(userData, { recursive: true, force: true, maxRetries: 5, retryDelay: 100 }))

test("what pages keep, up to their last moment, is there at the next start", async () => {
  const keep = `<script>addEventListener("pagehide", () => localStorage.setItem("en partant", "gardé"))</script>`
  const first = await startTestApplication({ folders: { userData } })
  const window = await first.open(first.write("page.html", keep))
  await evaluate(window, `localStorage.setItem("brouillon", "saisi")`)
  // Quitting has to let the pagehide handler run and its write be kept: nothing but the folder
  // links the two runs.
  await first.quit()

  const second = await startTestApplication({ folders: { userData } })
  const again = await second.open(second.write("page.html", ""))
  expect(await evaluate(again, "({ ...localStorage })")).toEqual({
    brouillon: "saisi",
    "en partant": "gardé",
  })
  await second.quit()
})
