/*
 * Runs the project sets cache against a fake paged backend and a clock set by hand, then filters
 * conversations with sets written out in the test. The cache tests count requests and compare
 * object identity, which tells a kept answer from one read again.
 */
import { expect, test, vi } from "vitest"
import type { LocalConversation } from "../conversations/localConversations.ts"
import { createProjectSetsCache, visibleConversations } from "./projectSets.ts"

/**
 * Serves the ids page by page from the offset in the query. It looks the lists up at each call, so
 * a test can replace them between two readings.
 */
function backend(projects: Record<string, string[]>, pageSize = 100) {
  return vi.fn(async (query: string) => {
    const parameters = new URLSearchParams(query)
    const all = projects[parameters.has("archived") ? "archived" : "active"]!
    const offset = Number(parameters.get("offset") ?? 0)
    const page = all.slice(offset, offset + pageSize).map((id) => ({ id }))
    return Response.json(page, { headers: { "X-Has-More": String(offset + page.length < all.length) } })
  })
}

test("the sets are read whole, once for all who ask, and kept a minute from the start of their reading", async () => {
  let now = 1_000
  const fetch = backend({ active: ["a", "b", "c"], archived: ["z"] }, 2)
  const cache = createProjectSetsCache(fetch, () => now)
  const [first, second] = await Promise.all([cache.read(), cache.read()])
  expect(first).toEqual({ actifs: new Set(["a", "b", "c"]), archives: new Set(["z"]), lu: 1_000 })
  expect(second).toBe(first)
  // Two pages for the active projects (a and b, then c) and one for the archived; the second
  // caller adds none.
  expect(fetch).toHaveBeenCalledTimes(3)

  // At an age of exactly 60,000 ms the sets are no longer fresh.
  now += 60_000
  // One failed page fails the whole reading, which then falls back on the sets already known.
  fetch.mockResolvedValueOnce(new Response(null, { status: 500 }))
  expect(await cache.read()).toBe(first)
  // Those sets keep their old `lu`, so the next call reads again and succeeds at 61,000.
  expect((await cache.read())!.lu).toBe(now)
})

test("a reading overtaken by a change of the projects is not kept", async () => {
  const projects = { active: ["a"], archived: [] as string[] }
  const cache = createProjectSetsCache(backend(projects))
  const before = cache.read()
  // The first request has already taken its page with only `a`; dropping now keeps that answer
  // from being stored when it arrives.
  cache.drop()
  projects.active = ["a", "new"]
  await before
  expect((await cache.read())!.actifs).toEqual(new Set(["a", "new"]))
})

test("conversations of projects put away or gone are left out, not those of a project just made", () => {
  const conversation = (name: string, orvelProjectId?: string, createTime = 0) =>
    ({ name, createTime, extra: { orvelProjectId } }) as LocalConversation
  const all = [
    conversation("libre"),
    conversation("en cours", "a"),
    conversation("archivée", "z", 2_000),
    conversation("disparue", "x"),
    conversation("toute neuve", "n", 2_000),
  ]
  // `z` and `n` both have conversations created at 2,000, after `lu`. Being archived settles `z`,
  // while `n` is in neither set and passes as too young to be known. `x` is unknown too, but its
  // time of 0 is older than the sets.
  const sets = { actifs: new Set(["a"]), archives: new Set(["z"]), lu: 1_000 }
  expect(visibleConversations(all, sets).map(({ name }) => name)).toEqual([
    "libre",
    "en cours",
    "toute neuve",
  ])
  expect(visibleConversations(all, undefined)).toHaveLength(5)
})
