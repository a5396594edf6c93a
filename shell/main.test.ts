/*
 * Bundles the shell into a temporary folder, runs it as a separate process and watches it from
 * outside, through its output, the files it leaves and its exit. The page in PAGE reports to the
 * backend, and the test waits for those words in the output. The steps depend on their order: the
 * second start needs the first still running, and the file that makes the page close its window
 * comes last.
 */
import { spawn } from "node:child_process"
import { once } from "node:events"
import { mkdirSync, readFileSync, symlinkSync, writeFileSync } from "node:fs"
import { delimiter, join, resolve } from "node:path"
import { build } from "rolldown"
import { expect, it, onTestFinished, vi } from "vitest"
import { lirePid } from "./backend/pidTrace.ts"
import { lire } from "./crash-recorder/blackBox.ts"
import { freePort, layOutBuild } from "./testing/layOutBuild.ts"
import { temporaryFolder } from "./testing/temporaryFolder.ts"

const ROOT = resolve(import.meta.dirname, "..")

/** Tries what a page may and may not do, tells the backend how it went, and closes its window once a file says so. */
const PAGE = `<!doctype html><title>Orvel</title><h1>Projets</h1><script type="module">
  const backend = "http://127.0.0.1:" + orvelDesktop.backendPort
  const tell = (text) => fetch(backend + "/log?text=" + encodeURIComponent(text), { mode: "no-cors" })
  const passwords = await fetch("file:///etc/passwd").then(() => "lus", () => "refusés")
  const pdf = atob(await orvelDesktop.crPrintPdf("<title>CR</title><p>Réserves levées</p>"))
  location.href = "https://exemple.fr/plan"
  await new Promise((resolve) => setTimeout(resolve, 300))
  await tell("mots de passe " + passwords + ", PDF " + pdf.startsWith("%PDF-") + ", page " + location.hash)
  while (!(await fetch("fermer").catch(() => null)))
    await new Promise((resolve) => setTimeout(resolve, 50))
  window.close()
</script>`

async function installApplication(): Promise<string> {
  const folder = temporaryFolder()
  layOutBuild(folder)
  writeFileSync(join(folder, "build/interface/index.html"), PAGE)
  const shell = join(folder, "build/shell")
  await build({
    input: { main: join(ROOT, "shell/main.ts") },
    cwd: ROOT,
    platform: "node",
    external: [/^@napi-rs\//],
    logLevel: "warn",
    output: { dir: shell },
  })
  // Node takes the .js output for ES modules because of this; main.ts awaits at its top level,
  // which CommonJS doesn't allow.
  writeFileSync(join(shell, "package.json"), '{ "type": "module" }')
  symlinkSync(join(ROOT, "node_modules"), join(folder, "node_modules"))

  // The system's browser only notes what it is given.
  mkdirSync(join(folder, "bin"))
  // Each call appends a line, so an address opened twice would fail the exact comparison below.
  writeFileSync(join(folder, "bin/xdg-open"), `#!/bin/sh\necho "$1" >> "${folder}/opened"\n`, { mode: 0o755 })
  return folder
}

it("runs the application on the machine's browser", async () => {
  const folder = await installApplication()
  const userData = join(folder, "config/Orvel Brisal")
  // Both starts share this environment. The folder's bin comes first in PATH, so its xdg-open is
  // found before the machine's, and the home and configuration folders keep the run away from the
  // user's own.
  const env = {
    ...process.env,
    PATH: [join(folder, "bin"), process.env.PATH].join(delimiter),
    HOME: folder,
    XDG_CONFIG_HOME: join(folder, "config"),
    ORVEL_BRISAL_PORT: String(await freePort()),
    ORVEL_HEADLESS: "1",
  }
  function start() {
    const desktop = spawn(process.execPath, [join(folder, "build/shell/main.js")], { env, stdio: "pipe" })
    // Registered at once, so a failed expectation doesn't leave a process running.
    onTestFinished(() => void desktop.kill("SIGKILL"))
    let output = ""
    for (const stream of [desktop.stdout, desktop.stderr]) {
      stream.setEncoding("utf8").on("data", (text: string) => {
        output += text
      })
    }
    // The exit is listened for from the start, because a process that ends before the test awaits
    // it would otherwise be missed. The output is read through a function since it keeps growing.
    return { desktop, ended: once(desktop, "exit"), said: () => output }
  }

  const first = start()
  // A timeout is swallowed here so that the next expectation fails instead and shows what the
  // process did say.
  await vi.waitUntil(() => first.said().includes("mots de passe")).catch(() => {})
  // The hash is read after the page tried to leave for another site: still being #/projets shows
  // that it stayed in place.
  expect(first.said()).toContain("mots de passe refusés, PDF true, page #/projets")
  expect(first.said()).toContain("[fichiers] lecture locale refusée")
  await expect.poll(() => readFileSync(join(folder, "opened"), "utf8")).toBe("https://exemple.fr/plan\n")

  const second = start()
  expect(await second.ended).toEqual([0, null])
  expect(second.said()).toContain("[orvel] déjà ouvert")

  const backend = lirePid(join(userData, "backend.pid"))
  // SIGKILL can't be caught, so the backend has no chance to report its own end; the record
  // awaited below has to come from elsewhere.
  process.kill(backend, "SIGKILL")
  await vi.waitUntil(() => lire(userData).length > 0)
  expect(lire(userData)).toMatchObject([{ quoi: "serveur", raison: "SIGKILL" }])

  // With its last window.
  writeFileSync(join(folder, "build/interface/fermer"), "")
  // Once the file exists, the page's fetch succeeds, its loop ends and it closes the window; the
  // process must then exit with code 0 and no signal.
  expect(await first.ended).toEqual([0, null])
})
