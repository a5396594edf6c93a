import {
  cpSync,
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
import { onTestFinished } from "vitest"
import { BUILD, buildChanged, buildPages, ROOT } from "#tools/build.ts"
import { startDesktop } from "./desktopApplication.ts"

/** The built application in a folder of its own, where a page can also load `functions.js`. */
export async function layOutApplication(folder: string): Promise<void> {
  await buildChanged()
  for (const part of ["shell", "resources"])
    cpSync(join(BUILD, part), join(folder, part), { recursive: true })
  symlinkSync(join(ROOT, "node_modules"), join(folder, "node_modules"))
  await buildPages({
    logLevel: "error",
    build: {
      outDir: join(folder, "interface"),
      rolldownOptions: {
        input: { functions: join(ROOT, "tests/harness/pageFunctions.tsx") },
        output: { entryFileNames: "[name].js" },
      },
    },
  })
}

/** A user of the demonstration site, whose files lie in `home`. */
export function projectWorkstation(application: string) {
  const home = realpathSync(mkdtempSync(join(tmpdir(), "orvel-folders-")))
  onTestFinished(() => rmSync(home, { recursive: true, force: true, maxRetries: 5 }))
  const bin = join(home, "bin")
  const opened = join(home, "opened")
  const choices = join(home, "choices")
  mkdirSync(bin)
  writeFileSync(join(bin, "xdg-open"), `#!/bin/sh\necho "$1" >> "${opened}"\n`, { mode: 0o755 })
  writeFileSync(opened, "")

  /** Starts the application and opens the project. */
  async function start(environment: NodeJS.ProcessEnv = {}) {
    const desktop = await startDesktop(home, [process.execPath, join(application, "shell/main.js")], {
      PATH: [bin, process.env.PATH].join(delimiter),
      ORVEL_DEMO: "1",
      ORVEL_DIALOG_ANSWERS: choices,
      ...environment,
    })
    const page = await desktop.mainWindow()
    // A first start leads to the setup, which stands in the way.
    await page.waitForFunction(
      () => location.hash === "#/demarrage" || document.querySelector(".project-card"),
    )
    await page.evaluate(() => {
      localStorage.setItem("orvel_setup_completed:local-owner", "1")
      localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
      location.hash = "/projets"
    })
    await page.locator(".project-card").click()
    await page.waitForFunction(() => location.hash.startsWith("#/projets/"))
    const projectId = page.url().split("/").at(-1)!
    await page.addScriptTag({ type: "module", url: "./functions.js" })
    await page.waitForFunction(() => window.pageFunctions)

    /** The user chooses these folders for the project, which then has no other. */
    async function chooseFolders(...folders: string[]): Promise<void> {
      writeFileSync(choices, JSON.stringify(folders))
      await page.evaluate(
        async (id, workingFolders) => {
          const { selectAndAuthoriseRoot, syncProjectRoots } = window.pageFunctions
          for (const _folder of workingFolders) await selectAndAuthoriseRoot(id)
          await fetch(`http://localhost:${window.orvelDesktop!.backendPort}/api/moex/projects/${id}`, {
            method: "PATCH",
            headers: { "content-type": "application/json" },
            body: JSON.stringify({ workingFolders }),
          })
          await syncProjectRoots(id)
        },
        projectId,
        folders,
      )
    }
    return { ...desktop, page, projectId, chooseFolders }
  }

  return {
    home,
    /** With the documents of the demonstration. */
    site: join(home, "Orvel Brisal/Chantier Les Tilleuls"),
    start,
    /** What the system was asked to open. */
    opened: () => readFileSync(opened, "utf8").split("\n").slice(0, -1),
  }
}
