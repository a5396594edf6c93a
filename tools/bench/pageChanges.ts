/*
 * Measures the work of the browser's main thread when the application moves between five pages,
 * all shown once before the counting starts. `work` reads the browser's running total of task time
 * before and after a change of hash. The lowest of 15 differences is kept for each route, then
 * divided by the 33.3 ms that two frames last at 60 a second.
 */
import type { CDPSession, Page } from "puppeteer-core"
import { startDemoBackend } from "#tests/harness/demoBackend.ts"
import { openPages, visit } from "#tests/harness/pages.ts"
import { buildChanged } from "../build.ts"

const ROUNDS = 15
const TWO_FRAMES_MS = 2_000 / 60

/** What the window's main thread works to show a page that it has shown before, against the time of two frames. */
export async function measure(): Promise<{ name: string; ratio: number; target: number }[]> {
  await buildChanged()
  const backend = await startDemoBackend()
  const { browser, page } = await openPages({ backendPort: backend.port })
  try {
    await page.evaluateOnNewDocument(() => {
      localStorage.setItem("orvel_setup_completed:local-owner", "1")
      localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
    })
    await visit(page, "/projets")
    await page.locator(".project-card").click()
    await page.waitForFunction(() => location.hash.startsWith("#/projets/"))
    // The identifier is known only once the card has been opened: it is the last part of the
    // address.
    const project = page.url().split("/").at(-1)!
    const routes = ["/projets", `/projets/${project}`, `/projet/${project}`, "/operations", "/guid"]
    for (const route of routes) await visit(page, route)

    const session = await page.createCDPSession()
    // The thread's own time: what else the machine does stays out of it.
    await session.send("Performance.enable", { timeDomain: "threadTicks" })
    // Infinity gives way to the first time measured. A Map keeps its order of insertion, so the
    // rows come out in the order of `routes`.
    const best = new Map(routes.map((route) => [route, Infinity]))
    // The routes turn inside each round, so every change starts from another page. Repeating one
    // route in a row would set the hash it already has, and nothing would change.
    for (let round = 0; round < ROUNDS; round += 1)
      for (const route of routes)
        best.set(route, Math.min(best.get(route)!, await work(page, session, route)))
    return [...best].map(([route, milliseconds]) => ({
      name: `travail pour passer à ${route.replace(project, ":id")} / deux images`,
      ratio: milliseconds / TWO_FRAMES_MS,
      target: 1,
    }))
  } finally {
    await browser.close()
    await backend.stop()
  }
}

async function work(page: Page, session: CDPSession, route: string): Promise<number> {
  const before = await taskMilliseconds(session)
  await page.evaluate(async (hash) => {
    location.hash = hash
    // `requestAnimationFrame` serves as the promise's executor: the `resolve` it receives becomes
    // the frame's callback.
    for (let frame = 0; frame < 2; frame += 1) await new Promise(requestAnimationFrame)
    await new Promise((resolve) => requestIdleCallback(resolve))
  }, route)
  const after = await taskMilliseconds(session)
  // Waited for after the second reading: late requests stay out of this route's time and don't
  // spill into the next one's.
  await page.waitForNetworkIdle({ idleTime: 100 })
  return after - before
}

async function taskMilliseconds(session: CDPSession): Promise<number> {
  const { metrics } = await session.send("Performance.getMetrics")
  // The total comes in seconds since the metrics were enabled. A difference of 0.0125 becomes 12.5
  // ms, a ratio of 0.375.
  return metrics.find(({ name }) => name === "TaskDuration")!.value * 1_000
}
