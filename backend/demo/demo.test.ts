/*
 * Starts the service in demonstration mode and checks the site it opens on.
 */
import { expect, test } from "vitest"
import { startTestService } from "#backend/testing/testService.ts"

test("the demonstration opens on one site under way", async () => {
  const { call } = await startTestService({
    environment: { ORVEL_DEMO: "1" },
    // Half past eleven in the evening in UTC is already the next day in Paris. The start date, 240
    // days back, falls on 5 July when counted from the Paris day, and would be 4 July from the UTC
    // one.
    now: () => new Date("2026-03-01T23:30:00Z"),
  })
  const { operations } = (await call("GET", "/api/operation")).body
  expect(operations).toMatchObject([{ dateDemarrage: "2025-07-05", _count: { lots: 10 } }])
})
