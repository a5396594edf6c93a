// @vitest-environment happy-dom
import { act, renderHook, waitFor } from "@testing-library/react"
import { beforeEach, expect, test, vi } from "vitest"
import { readActiveProject, setActiveProject } from "#interface/foundation/projects/activeProject.ts"
import { ProjectsProvider, useProjects } from "./ProjectsProvider.tsx"

/**
 * Hoisted because vi.mock is lifted above the other statements, so its factory could not read an
 * ordinary constant declared here. The object stays the same from one render to the next.
 */
const user = vi.hoisted(() => ({ id: "u1" }))
vi.mock("#interface/foundation/authentication/AuthProvider.tsx", () => ({ useAuth: () => ({ user }) }))

let answer: (url: URL) => Response

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
  // `answer` is looked up at each request, not when the stub is set, so a test can call backend()
  // again between two readings.
  vi.stubGlobal("fetch", async (address: string) => answer(new URL(address)))
})

/** Conversation projects of 200 a page, and site sheets that never end when `endless`. */
function backend(projects: string[], operations: string[] = [], endless = false) {
  answer = ({ pathname, searchParams }) => {
    if (pathname === "/api/operation")
      return Response.json({
        operations: operations.map((id) => ({ id, nom: `Site ${id}`, localisation: "Tours" })),
        pagination: { total: operations.length, hasMore: endless },
      })
    // With 450 projects the offsets are 0, 200 and 400; the header says "true" twice, then
    // "false", since 400 + 200 is past 450.
    const offset = Number(searchParams.get("offset"))
    const page = projects.slice(offset, offset + 200).map((id) => ({ id, name: id, createdAt: "2026-01-01" }))
    const hasMore = String(offset + 200 < projects.length)
    return Response.json({ data: page }, { headers: { "X-Has-More": hasMore } })
  }
}

async function show() {
  const shown = renderHook(() => useProjects()!, { wrapper: ProjectsProvider })
  // Waits for the first reading to end, so that a test starts from a settled list.
  await waitFor(() => expect(shown.result.current.loading).toBe(false))
  return shown
}

test("both kinds of records make one list, whole whatever its length", async () => {
  const many = Array.from({ length: 450 }, (_, index) => `p${index}`)
  // "p3" is in both answers and must count once: 450 projects and "seul" make 451, with the site
  // sheet last.
  backend(many, ["p3", "seul"])
  const { result } = await show()
  expect(result.current.projets).toHaveLength(451)
  expect(result.current.projets.at(-1)).toEqual({
    id: "seul",
    name: "Site seul",
    address: "Tours",
    createdAt: "",
    operationSeule: true,
  })
})

test("a window opens on the user's last project, and leaves one that was archived", async () => {
  backend(["a", "b"])
  setActiveProject("a")
  const first = await show()
  expect(first.result.current.dernier).toBe("a")
  first.unmount()

  // Empties the session's storage alone, so the project to open has to come from what localStorage
  // kept for this user.
  sessionStorage.clear()
  const { result } = await show()
  expect(readActiveProject()).toBe("a")

  act(() => setActiveProject("b"))
  act(() => setActiveProject("a"))
  // Written after "a" became the stored last project, so the two differ. Once the list holds only
  // "b", the active "a" is no longer in it and the stored "b" takes its place.
  localStorage.setItem("orvel_dernier_projet:u1", "b")
  backend(["b"])
  await act(() => result.current.recharger())
  expect(readActiveProject()).toBe("b")
})

test("a list that could not be read whole leaves the one before in place", async () => {
  backend(["a"])
  const { result } = await show()
  // The operations keep announcing more pages, so the reading is rejected as a whole: even "b",
  // which did arrive, must not show.
  backend(["a", "b"], ["b"], true)
  await act(() => result.current.recharger())
  expect(result.current.erreur).toBe("La liste des projets est incomplète. Réessayez.")
  expect(result.current.projets.map(({ id }) => id)).toEqual(["a"])
})
