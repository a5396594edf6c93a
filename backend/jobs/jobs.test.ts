/*
 * Checks the life of a job through its row in an in-memory database: started, ended, failed,
 * interrupted or rolled back. The work starts in a later microtask, so the tests wait before they
 * look at its outcome. A second Jobs on the same database plays the restart.
 */
import { expect, test, vi } from "vitest"
import { Database } from "#backend/storage/database.ts"
import { Jobs } from "./jobs.ts"

const now = () => new Date("2026-03-02T08:00:00Z")
const scan = { tenant: "firm", name: "mail-scan" }

test("a job has one run at a time, and its last state is known", async () => {
  const jobs = new Jobs(new Database(":memory:", []), now)
  // Left pending, the promise keeps the first run under way while the others are asked for.
  const { promise, resolve } = Promise.withResolvers()
  const work = vi.fn(() => promise)
  expect([jobs.start(scan, work), jobs.start(scan, work)]).toEqual([true, false])
  expect(jobs.start({ ...scan, subject: "another mailbox" }, work)).toBe(true)
  resolve({ found: 3 })
  await vi.waitFor(() => expect(jobs.find(scan)).toMatchObject({ state: "done", result: { found: 3 } }))
  expect(work).toHaveBeenCalledTimes(2)
  expect(jobs.start(scan, work)).toBe(true)
})

test("a failed job may run again; one left running by a kill was interrupted", async () => {
  const database = new Database(":memory:", [])
  const jobs = new Jobs(database, now)
  vi.spyOn(console, "error").mockReturnValue()
  jobs.start(scan, () => Promise.reject(new Error("no network")))
  await vi.waitFor(() => expect(jobs.find(scan)?.state).toBe("failed"))
  // Never settles, so its row still says running when the next Jobs is built, whose constructor
  // marks it interrupted.
  jobs.start({ ...scan, project: "p" }, () => new Promise(() => {}))
  expect(jobs.isBusyWith("firm", "p")).toBe(true)
  const afterRestart = new Jobs(database, now)
  expect(afterRestart.find(scan)?.state).toBe("interrupted")
  expect(afterRestart.isBusyWith("firm", "p")).toBe(false)
})

test("a job that a refused call asked for does not run", async () => {
  const database = new Database(":memory:", [])
  const jobs = new Jobs(database, now)
  const work = vi.fn(async () => {})
  const call = () =>
    database.transaction(() => {
      jobs.start(scan, work)
      throw new Error("refused")
    })
  expect(call).toThrow("refused")
  // A timer fires after pending microtasks, so the work would have been called by now.
  await new Promise((resolve) => setTimeout(resolve))
  expect(work).not.toHaveBeenCalled()
  expect(jobs.start(scan, work)).toBe(true)
})
