/*
 * Times a chat page in a browser, against a demo backend that holds a conversation of 10 messages
 * and one of 1,000. The openings are compared first; the long conversation then stays on screen
 * for the readings of frames and memory. The order matters: `framesToEcho` sends the message whose
 * answer is under way in the later readings, so the reading at rest has to come before it. The
 * frames are counted by code running inside the page, which keeps the calls between Node and the
 * browser out of the figures.
 */
import type { CDPSession, Page } from "puppeteer-core"
import { addConversation, longExchange } from "#tests/harness/addConversation.ts"
import { startDemoBackend } from "#tests/harness/demoBackend.ts"
import { openPages, visit } from "#tests/harness/pages.ts"
import { buildChanged } from "../build.ts"

const ROUNDS = 7
/**
 * At 60 frames a second, 240 frames last 4 seconds, so the five windows taken during the answer
 * cover about 20 seconds.
 */
const WINDOW_FRAMES = 240
const FRAME_MS = 1000 / 60
const ANSWER_SECONDS = 20

/** A conversation of 1,000 messages: beside one of ten, and beside itself at rest while an answer comes. */
export async function measure(): Promise<{ name: string; ratio: number; target: number }[]> {
  await buildChanged()
  const backend = await startDemoBackend()
  try {
    addConversation(backend, "courte", longExchange(10))
    addConversation(backend, "longue", longExchange(1000))
    const { browser, page } = await openPages({ backendPort: backend.port })
    try {
      // Runs in every new document before the page's own scripts, so it has to be registered
      // before the first visit.
      await page.evaluateOnNewDocument(() => {
        localStorage.setItem("orvel_setup_completed:local-owner", "1")
        localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
      })
      const opening = await compareOpenings(page)
      await visit(page, "/conversation/longue")
      const session = await page.createCDPSession()
      const atRest = await missedFrames(page)

      const echo = await framesToEcho(page, "/scenario long")
      const missed: number[] = []
      for (let round = 0; round < 5; round++) missed.push(await missedFrames(page))
      // Read after the five windows, so the ratio covers only the growth during the ANSWER_SECONDS
      // that follow.
      const before = await heapSize(session)
      await new Promise((resolve) => setTimeout(resolve, ANSWER_SECONDS * 1000))
      const memory = (await heapSize(session)) / before
      return [
        { name: "ouverture de 1 000 messages / de 10", ratio: opening, target: 2 },
        { name: "images avant de voir le message envoyé", ratio: echo, target: 1 },
        {
          name: "images perdues pendant une réponse de 200 morceaux par seconde",
          ratio: Math.max(0, median(missed) - atRest),
          target: 0.01,
        },
        { name: `mémoire après ${ANSWER_SECONDS} s de réponse / avant`, ratio: memory, target: 1.2 },
      ]
    } finally {
      await browser.close()
    }
  } finally {
    await backend.stop()
  }
}

function median(values: readonly number[]): number {
  // Index 3 of seven values, 2 of five. `toSorted` leaves the caller's array as it was; an empty
  // one would give undefined, despite the `!`.
  return values.toSorted((left, right) => left - right)[Math.floor(values.length / 2)]!
}

async function compareOpenings(page: Page): Promise<number> {
  // The page's own files are read with the first conversation.
  await opening(page, "courte")
  // The two openings of a ratio follow each other, so a slow spell of the machine tends to weigh
  // on both.
  const ratios: number[] = []
  for (let round = 0; round < ROUNDS; round++)
    ratios.push((await opening(page, "longue")) / (await opening(page, "courte")))
  return median(ratios)
}

/** From another page to the frame that shows the last answer. */
async function opening(page: Page, conversation: string): Promise<number> {
  // Leaves the conversation first: with one still on screen, the selector awaited below would
  // match at once and the time would be close to nothing.
  await visit(page, "/projets")
  return page.evaluate(async (id) => {
    const nextFrame = () => new Promise((resolve) => requestAnimationFrame(resolve))
    await nextFrame()
    const start = performance.now()
    location.hash = `/conversation/${id}`
    while (!document.querySelector(".row-column .markdown-shadow")) await nextFrame()
    // A frame callback runs before the frame is painted; this further task lets the painting enter
    // the time.
    await new Promise((resolve) => setTimeout(resolve))
    return performance.now() - start
  }, conversation)
}

/** How many frames pass from the press of the key to the one that has the message in view. */
async function framesToEcho(page: Page, message: string): Promise<number> {
  await page.locator("textarea").fill(message)
  const echo = await page.evaluateHandle((text) => {
    // The listener is in place before Node presses the key. Capturing on the window hears the key
    // before the text area's own handlers can stop it.
    const pressed = new Promise((resolve) =>
      addEventListener("keydown", resolve, { capture: true, once: true }),
    )
    const isInView = () => {
      const list = document.querySelector(".row-column")!.getBoundingClientRect()
      // Until the new message is rendered, the last `.user-text` is an older one, hence the
      // comparison of the text as well as the position.
      const sent = [...document.querySelectorAll(".user-text")].at(-1)!
      const { top, bottom } = sent.getBoundingClientRect()
      return sent.textContent === text && top >= list.top && bottom <= list.bottom
    }
    // In an object, which is handed over without being waited for.
    return {
      frames: pressed.then(async () => {
        // Counting starts at 1, so a message in view at the first frame after the key gives 1, the
        // lowest result possible and the target.
        for (let frame = 1; ; frame++) {
          await new Promise((resolve) => requestAnimationFrame(resolve))
          if (isInView()) return frame
        }
      }),
    }
  }, message)
  await page.keyboard.press("Enter")
  return echo.evaluate(({ frames }) => frames)
}

/** The part of the frames that came late. */
function missedFrames(page: Page): Promise<number> {
  return page.evaluate(
    async (wanted, frameMs) => {
      const nextFrame = () => new Promise<number>((resolve) => requestAnimationFrame(resolve))
      let missed = 0
      let last = await nextFrame()
      for (let frame = 0; frame < wanted; frame++) {
        const now = await nextFrame()
        // A gap of 50 ms rounds to 3 frames, so 2 were missed; one of 17 ms gives 0. The floor of
        // 0 covers gaps under half a frame, which would otherwise count as -1.
        missed += Math.max(0, Math.round((now - last) / frameMs) - 1)
        last = now
      }
      // A share of the frames that were due: 10 missed beside the 240 seen make 10 / 250, or 0.04.
      return missed / (wanted + missed)
    },
    WINDOW_FRAMES,
    FRAME_MS,
  )
}

async function heapSize(session: CDPSession): Promise<number> {
  // Without this collection, garbage not yet freed would count as memory that the answer holds.
  await session.send("HeapProfiler.collectGarbage")
  const { usedSize } = await session.send("Runtime.getHeapUsage")
  return usedSize
}
