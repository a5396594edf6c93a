/*
 * Runs `planningRound` once in a browser page and once in Node, and expects both to give the same
 * result.
 */
import { join } from "node:path"
import { build } from "rolldown"
import { expect, onTestFinished, test } from "vitest"
import { ROOT } from "#tools/build.ts"
import { openPages, visit } from "./harness/pages.ts"
import { planningRound } from "./harness/planningRound.ts"

test("the pages date and exchange a planning as the backend does", async () => {
  // Bundled in memory as a script that sets a global `planning`, so the evaluated text can call it
  // without loading modules.
  const { output } = await build({
    input: join(ROOT, "tests/harness/planningRound.ts"),
    cwd: ROOT,
    platform: "browser",
    write: false,
    output: { format: "iife", name: "planning" },
  })
  const { browser, page } = await openPages({ backendPort: 1 })
  onTestFinished(() => browser.close())
  await visit(page, "/login")

  const inPage = await page.evaluate(`${output[0].code}; planning.planningRound()`)

  // Parsing both sides leaves the order of keys out of the comparison.
  expect(JSON.parse(inPage as string)).toEqual(JSON.parse(planningRound()))
})
