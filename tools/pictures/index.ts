/**
 * `npm run pictures [name…]`: a PNG of every screen with the demonstration data, light and dark, under
 * build/pictures/. A name keeps the screens that begin with it.
 */
import { mkdirSync } from "node:fs"
import { join } from "node:path"
import { startDemoBackend } from "#tests/harness/demoBackend.ts"
import { openPages, visit } from "#tests/harness/pages.ts"
import { BUILD, buildChanged, buildExamples } from "../build.ts"
import { SCREENS } from "./screens.ts"

const names = process.argv.slice(2)
/**
 * Without arguments the whole list stays. Otherwise a prefix is enough: `discussions` keeps both
 * `discussions` and `discussions-menu`, while `discussion` also takes `discussion-travail` and the
 * others.
 */
const wanted = SCREENS.filter(
  (screen) => names.length === 0 || names.some((name) => screen.name.startsWith(name)),
)
const folder = join(BUILD, "pictures")

await buildChanged()
// The examples are a build target of their own, so a run without a `kit-` screen skips them.
if (wanted.some(({ examples }) => examples)) await buildExamples()
mkdirSync(folder, { recursive: true })
const backend = await startDemoBackend()
try {
  for (const theme of ["light", "dark"])
    for (const screen of wanted) {
      const { browser, page } = await openPages({ backendPort: backend.port })
      try {
        // Must be registered before `visit`, since it runs in each new document ahead of the
        // page's own scripts, which then find the theme already stored. The function runs in the
        // browser and sees nothing of this scope, hence the two values passed as arguments.
        await page.evaluateOnNewDocument(
          (chosen, isFirstStart) => {
            localStorage.setItem("__orvel_theme", chosen)
            localStorage.setItem("__orvel_config:theme", JSON.stringify(chosen))
            if (isFirstStart) return
            localStorage.setItem("orvel_setup_completed:local-owner", "1")
            localStorage.setItem("orvel_cgu_accepted_version:local-owner", "1.0")
          },
          theme,
          screen.firstStart ?? false,
        )
        await visit(page, screen.route, screen.examples ? "examples" : "interface")
        await screen.prepare?.(page)
        const file = join(folder, `${screen.name}-${theme}.png`)
        await page.screenshot({ path: file as `${string}.png` })
        console.log(file)
      } finally {
        await browser.close()
      }
    }
} finally {
  // Reached after a failed screen too, so the backend isn't left running.
  await backend.stop()
}
