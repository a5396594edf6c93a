/*
 * Checks through a test service what the observation route keeps: events lose the fields that were
 * not declared, and deaths noted in a file join them in the same table. A batch above the limit is
 * refused.
 */
import { readdirSync, writeFileSync } from "node:fs"
import { DatabaseSync } from "node:sqlite"
import { join } from "node:path"
import { expect, test } from "vitest"
import { startTestService } from "#backend/testing/testService.ts"

test("events are kept without what they should not carry, with the deaths noted meanwhile", async () => {
  const { call, folder } = await startTestService()
  const noted = { quoi: "fenetre", raison: "oom", code: 9, quand: "2026-03-02T08:00:00.000Z" }
  // Of these three lines only the first should be kept: the second is not JSON and the third lacks
  // most fields of a death.
  writeFileSync(join(folder, "boite-noire.jsonl"), `${JSON.stringify(noted)}\nunreadable\n{"quoi":"autre"}\n`)
  const screen = { genre: "ecran", nom: "/projets", dureeMs: 120 }
  const answer = await call("POST", "/api/observation", {
    evenements: [{ ...screen, message: "a private word" }],
  })
  expect(answer.status).toBe(200)

  // The observation routes offer no reading, so the rows are read from the database file itself.
  const database = new DatabaseSync(join(folder, "orvel.db"), { readOnly: true })
  const kept = database
    .prepare("SELECT content FROM observation")
    .all()
    .map((row) => JSON.parse(String(row.content)))
  database.close()
  expect(kept).toEqual([screen, { genre: "arret", ...noted }])
  // The notes must be gone once read, or a later call could keep the same deaths twice.
  expect(readdirSync(folder).filter((name) => name.startsWith("boite-noire"))).toEqual([])
})

test("more than twenty events at once are refused", async () => {
  const { call } = await startTestService()
  const evenements = Array.from({ length: 21 }, () => ({ genre: "ecran", nom: "/", dureeMs: 1 }))
  expect((await call("POST", "/api/observation", { evenements })).status).toBe(422)
})
