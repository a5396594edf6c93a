import { EventEmitter } from "node:events"
import { appendFileSync, statSync, writeFileSync } from "node:fs"
import { join } from "node:path"
import { expect, it } from "vitest"
import { createFakeRuntime } from "#runtime/testing/fakeRuntime.ts"
import { temporaryFolder } from "../testing/temporaryFolder.ts"
import { FICHIER, lire, MAX_LIGNES, noter } from "./blackBox.ts"
import { brancher } from "./crashObservers.ts"

it("notes what died, reduced to technical identifiers", () => {
  const folder = temporaryFolder()
  const runtime = createFakeRuntime()
  const host = new EventEmitter()
  brancher({ app: runtime.application, processus: host as NodeJS.Process, dossier: () => folder })

  runtime.fire("pageProcessGone", { reason: "crashed", exitCode: 139 })
  runtime.fire("pageProcessGone", { reason: "clean-exit", exitCode: 0 })
  runtime.fire("childProcessGone", { type: "GPU", reason: "oom" })
  runtime.fire("childProcessGone", { type: "Utility Process", reason: "oom" })
  host.emit("uncaughtExceptionMonitor", new TypeError("/home/claire/chantier"))

  const quand = expect.any(String)
  expect(lire(folder)).toEqual([
    { quoi: "fenetre", raison: "crashed", code: 139, quand },
    { quoi: "processus-enfant", raison: "GPU.oom", quand },
    { quoi: "processus-enfant", raison: "inconnue", quand },
    { quoi: "coquille", raison: "TypeError", quand },
  ])
  expect(statSync(join(folder, FICHIER)).mode & 0o777).toBe(0o600)
})

it("stops at its limit, which damaged lines don't use up", () => {
  const folder = temporaryFolder()
  writeFileSync(join(folder, FICHIER), '{"quoi":"autre"}\n{"quoi":\n')
  const answers = Array.from({ length: MAX_LIGNES + 1 }, () => noter(folder, { quoi: "coquille" }))
  expect(answers.filter((written) => written)).toHaveLength(MAX_LIGNES)
  expect(answers.at(-1)).toBe(false)
  appendFileSync(join(folder, FICHIER), "null\n")
  expect(lire(folder)).toHaveLength(MAX_LIGNES)
})

it("never throws", () => {
  expect(noter("", { quoi: "coquille" })).toBe(false)
  expect(noter("/dossier/qui/manque", { quoi: "coquille" })).toBe(false)
})
