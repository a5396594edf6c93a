import {
  mkdirSync,
  mkdtempSync,
  readFileSync,
  realpathSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from "node:fs"
import { tmpdir } from "node:os"
import { delimiter, join } from "node:path"
import type { Page } from "puppeteer-core"
import { onTestFinished } from "vitest"
import { BUILD, buildPages, ROOT } from "#tools/build.ts"
import { startDesktop } from "./desktopApplication.ts"

/** The built application, whose pages also have their functions at hand. */
export async function layOutApplication(folder: string): Promise<void> {
  for (const part of ["shell", "resources"]) symlinkSync(join(BUILD, part), join(folder, part))
  await buildPages({
    build: {
      outDir: join(folder, "interface"),
      rolldownOptions: {
        input: { functions: join(ROOT, "tests/harness/pageFunctions.tsx") },
        output: { entryFileNames: "[name].js" },
      },
    },
  })
}

/** A workstation with the demonstration site, whose user answers dialogs as told. */
export function projectWorkstation(application: string) {
  const home = realpathSync(mkdtempSync(join(tmpdir(), "orvel-folders-")))
  onTestFinished(() => rmSync(home, { recursive: true, force: true, maxRetries: 5 }))
  const bin = join(home, "bin")
  const opened = join(home, "opened")
  const answers = join(home, "answers")
  mkdirSync(bin)
  writeFileSync(join(bin, "xdg-open"), `#!/bin/sh\necho "$1" >> "${opened}"\n`, { mode: 0o755 })
  writeFileSync(opened, "")
  writeFileSync(answers, "[]")

  async function start(environment: NodeJS.ProcessEnv = {}) {
    const desktop = await startDesktop(home, [process.execPath, join(application, "shell/main.js")], {
      PATH: [bin, process.env.PATH].join(delimiter),
      ORVEL_DEMO: "1",
      ORVEL_DIALOG_ANSWERS: answers,
      ...environment,
    })
    const page = await desktop.mainWindow()
    await page.evaluate(() => {
      localStorage.setItem("orvel_setup_completed:local-owner", "1")
      localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
    })
    await page.reload()
    page.setDefaultTimeout(10_000)
    await page.locator(".project-card").click()
    await page.waitForFunction(() => location.hash.startsWith("#/projets/"))
    await offerFunctions(page)
    return { ...desktop, page, projectId: page.url().split("/").at(-1)! }
  }

  return {
    home,
    site: join(home, "Orvel Brisal/Chantier Les Tilleuls"),
    start,
    /** What the user chooses in the next dialog. */
    willChoose: (path: string) => writeFileSync(answers, JSON.stringify([path])),
    /** What the system was asked to open. */
    opened: () => readFileSync(opened, "utf8").split("\n").slice(0, -1),
  }
}

export async function offerFunctions(page: Page): Promise<void> {
  await page.addScriptTag({ type: "module", url: "./functions.js" })
  await page.waitForFunction(() => window.pageFunctions)
}
