/*
 * Checks the real list of families as a whole, then calls the service once for each of them.
 */
import { expect, test } from "vitest"
import { families } from "./families.ts"
import { tablesIn } from "./storage/migrations.ts"
import { startTestService } from "./testing/testService.ts"

test("no two families share a name, an address or a table", () => {
  // The prefix lets a table bear the same name as a family without counting as a duplicate.
  const all = [
    ...families.map(({ name }) => name),
    ...families.flatMap(({ paths }) => paths),
    ...tablesIn(families).map(({ name }) => `table ${name}`),
  ]
  expect(all).toEqual([...new Set(all)])
})

test.each(families)("the routes of $name are well declared", async ({ paths }) => {
  const { call } = await startTestService()
  const answer = await call("GET", `${paths[0]!.replaceAll("*", "x")}/unknown/address/of/six/parts`)
  expect(answer.status).toBe(404)
})
