/*
 * Compares the time the built application takes to show its project list with the time a bare
 * browser window takes to show one line. Both pages carry the script `watch`, which calls a small
 * local server once its element has been on screen for a frame; `timeOpening` stops its clock on
 * that call. The application runs from a temporary copy with a home and profile of its own, kept
 * from one start to the next. Starts left out of the ratios come first and also give the memory
 * reading, then nine pairs are timed.
 */
import { type ChildProcess, spawn } from "node:child_process"
import { once } from "node:events"
import { cpSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from "node:fs"
import { createServer } from "node:http"
import type { AddressInfo } from "node:net"
import { tmpdir } from "node:os"
import { join } from "node:path"
import { pathToFileURL } from "node:url"
import { findBrowser } from "#runtime/browser/findBrowser.ts"
import { sandboxSwitches } from "#runtime/browser/launchBrowser.ts"
import { lirePid } from "#shell/backend/pidTrace.ts"
import { freePort } from "#shell/testing/layOutBuild.ts"
import { BUILD, buildChanged, ROOT } from "../build.ts"

const ROUNDS = 9
const MEMORY_MEBIBYTES = 200
const SETTLING_MS = 1_500

/** From the start of the process to the first project list on screen, and what the application then holds in memory. */
export async function measure(): Promise<{ name: string; ratio: number; target: number }[]> {
  await buildChanged()
  const folder = mkdtempSync(join(tmpdir(), "orvel-bench-"))
  const pages = await hearPages()
  layOut(folder, pages.port)
  const userData = join(folder, "profile")
  const environment = {
    ...process.env,
    HOME: folder,
    ORVEL_USER_DATA: userData,
    ORVEL_HEADLESS: "1",
    ORVEL_DEMO: "1",
    ORVEL_BRISAL_PORT: String(await freePort()),
  }
  const run = (program: string, ...values: string[]) =>
    spawn(program, values, { stdio: "ignore", env: environment })
  const openOrvel = () => run(process.execPath, join(folder, "shell/main.js"))
  const line = pathToFileURL(join(folder, "interface/line.html")).href
  const openBare = () =>
    run(
      findBrowser(),
      `--user-data-dir=${join(folder, "bare")}`,
      "--no-first-run",
      "--headless=new",
      ...sandboxSwitches(),
      `--app=${line}`,
    )

  /** Until the page shows what it has to show. */
  async function timeOpening(open: () => ChildProcess, whileOpen?: (opened: ChildProcess) => Promise<void>) {
    // Asked for before the process starts: `nextShown` replaces the promise, so a call that came
    // earlier would settle the old one and this wait would never end.
    const shown = pages.nextShown()
    const start = performance.now()
    const opened = open()
    await shown
    const time = performance.now() - start
    // Comes after the time is taken, so the pause of the memory reading doesn't count in it.
    await whileOpen?.(opened)
    opened.kill()
    // The next start uses the same profile and port, so this process has to be gone first.
    await once(opened, "exit")
    return time
  }

  try {
    let mebibytes = 0
    const readMemory = async (shell: ChildProcess) => {
      await new Promise((resolve) => setTimeout(resolve, SETTLING_MS))
      // The backend isn't a child of this process; its number is read from the file in the
      // profile.
      const backend = lirePid(join(userData, "backend.pid"))
      // Keeps the higher of the two starts. With 110 MiB for the shell and 60 for the backend, the
      // row shows 170 / 200, or 0.85.
      mebibytes = Math.max(mebibytes, residentMebibytes(shell.pid!) + residentMebibytes(backend))
    }
    // The first start also fills the demonstration site.
    await timeOpening(openOrvel, readMemory)
    await timeOpening(openOrvel, readMemory)
    await timeOpening(openBare)

    const ratios: number[] = []
    for (let round = 0; round < ROUNDS; round += 1) {
      // The two starts of a ratio follow each other, so a change in the machine's load tends to
      // touch both.
      const bare = await timeOpening(openBare)
      ratios.push((await timeOpening(openOrvel)) / bare)
    }
    return [
      {
        name: "ouverture jusqu’à la liste des projets / fenêtre nue avec une ligne de texte",
        ratio: ratios.toSorted((left, right) => left - right)[Math.floor(ROUNDS / 2)]!,
        target: 3,
      },
      {
        name: `mémoire du processus de bureau et du service local / ${MEMORY_MEBIBYTES} Mio`,
        ratio: mebibytes / MEMORY_MEBIBYTES,
        target: 1,
      },
    ]
  } finally {
    pages.close()
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
  }
}

/** The built application, whose page tells when its list is there, beside a page with one line. */
function layOut(folder: string, port: number): void {
  for (const part of ["shell", "interface", "resources"])
    cpSync(join(BUILD, part), join(folder, part), { recursive: true })
  // A link is enough for the copied code to find its packages, without copying them all.
  symlinkSync(join(ROOT, "node_modules"), join(folder, "node_modules"))
  const index = join(folder, "interface/index.html")
  // Placed first in the head, the script sets the storage and begins to observe before any script
  // further down the page runs.
  writeFileSync(
    index,
    readFileSync(index, "utf8").replace("<head>", `<head>${tellWhenShown(".project-card", port)}`),
  )
  writeFileSync(
    join(folder, "interface/line.html"),
    `<!doctype html><html lang="fr"><head>${tellWhenShown("p", port)}<title>Orvel</title></head><p>Une ligne de texte.</p></html>`,
  )
}

function tellWhenShown(selector: string, port: number): string {
  // Inserting `watch` in the template writes out its source, so its body can use nothing from this
  // module, only its parameters and what the browser offers. `JSON.stringify` puts the selector in
  // quotes.
  return `<meta charset="utf-8"><script>(${watch})(${JSON.stringify(selector)}, ${port})</script>`
}

/** Runs in the page, from its source text. */
function watch(selector: string, port: number): void {
  localStorage.setItem("orvel_setup_completed:local-owner", "1")
  localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
  const observer = new MutationObserver(() => {
    if (!document.querySelector(selector)) return
    // Later changes to the page would otherwise send more calls, which could pass for the next
    // opening.
    observer.disconnect()
    const { port1, port2 } = new MessageChannel()
    // The page comes from another origin. `no-cors` lets the request go without permission to read
    // the answer, and its arrival is all that counts.
    port1.onmessage = () => void fetch(`http://127.0.0.1:${port}`, { mode: "no-cors" })
    // The first task after the frame that shows it.
    requestAnimationFrame(() => port2.postMessage(null))
  })
  observer.observe(document, { childList: true, subtree: true })
}

async function hearPages() {
  // Replaced for each opening. The server looks it up when a request arrives, so it settles the
  // latest promise; resolving one twice has no effect.
  let shown = Promise.withResolvers<void>()
  const server = createServer((_request, response) => {
    response.end()
    shown.resolve()
  }).listen(0, "127.0.0.1")
  await once(server, "listening")
  return {
    port: (server.address() as AddressInfo).port,
    nextShown() {
      shown = Promise.withResolvers<void>()
      return shown.promise
    },
    close() {
      server.close()
      // `close` only refuses new connections; one that a browser keeps open would hold the server.
      server.closeAllConnections()
    },
  }
}

function residentMebibytes(pid: number): number {
  // Linux gives kibibytes: 204,800 become 200 MiB. If the process has ended, its file is gone and
  // the read throws.
  return Number(/^VmRSS:\s+(\d+)/m.exec(readFileSync(`/proc/${pid}/status`, "utf8"))![1]) / 1024
}
