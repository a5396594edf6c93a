/*
 * Checks both directions between an address and a project: which id a path or query names, and
 * which route shows the same screen for another project. The last test covers a module opened with
 * no project at hand.
 */
import { expect, test } from "vitest"
import { projectIdFromLocation, projectModuleRoute, projectSwitchRoute } from "./projectRoutes.ts"

// The path wins over the query, so `operation=x` is ignored beside `/operations/12`. `%E0%A4%A` is
// a cut-off escape that cannot be decoded, so the raw segment comes back.
test.each([
  ["/projets/a%20b", "", "a b"],
  ["/operations/12/reglages", "operation=x", "12"],
  ["/projets/%E0%A4%A", "", "%E0%A4%A"],
  ["/financier", "vue=suivi&operation=12", "12"],
  ["/guid", "projectId=12", "12"],
  ["/projets", "", null],
])("%s?%s names the project %s", (path, query, id) => {
  expect(projectIdFromLocation(path, query)).toBe(id)
})

// The id `b/1` must come out as `b%2F1`, or its slash would split the path. `x=1` is dropped
// because only `vue`, `type` and `onglet` are carried over.
test.each([
  ["/projets", "", "/projets/b%2F1"],
  ["/projets/a", "onglet=documents", "/projets/b%2F1?onglet=documents"],
  ["/memoire/a", "", "/memoire/b%2F1"],
  ["/reunions/77", "", "/reunions?operation=b%2F1"],
  ["/operations/a/fiche", "", "/operations/b%2F1/fiche"],
  ["/operations/a/point-360/9", "", "/operations/b%2F1"],
  ["/board", "", "/operations/b%2F1"],
  ["/financier", "operation=a&onglet=situations&x=1", "/financier?operation=b%2F1&onglet=situations"],
  ["/taches", "", "/taches?projectId=b%2F1"],
  ["/settings/profil", "", "/projet/b%2F1"],
])("from %s?%s, another project shows at %s", (path, query, route) => {
  expect(projectSwitchRoute(path, query, "b/1")).toBe(route)
})

test("without a project, a module first asks for one", () => {
  expect(projectModuleRoute("/planning", null)).toBe("/projets")
})
