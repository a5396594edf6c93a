/*
 * Checks what the project bar decides for a table of addresses, each with its own situation,
 * against a small fixed project list. stateAt splits the address, fills in a settled situation and
 * lets the row override it. Rows are compared with toMatchObject, so each one states only the
 * fields it is about.
 */
import { expect, test } from "vitest"
import type { Operation } from "#common/projects/project.ts"
import { allProjectsRoute, projectBarState, type BarSituation } from "./projectBarState.ts"

/**
 * projectBarState finds projects by id alone; the other fields only satisfy the type.
 */
const project = (id: string) => ({ id, name: id, address: null, createdAt: "" })
/**
 * "sans fiche" is among the projects but not among the operations, which makes it the project
 * without a sheet.
 */
const listed = {
  projets: [project("12"), project("5"), project("sans fiche")],
  operations: [{ id: "12" }, { id: "5" }] as Operation[],
  lue: true,
  loading: false,
  erreur: "",
}
/**
 * A list that was never read. Rows add loading or erreur to tell waiting from failure.
 */
const unread = { ...listed, projets: [], operations: [], lue: false }

/**
 * The spread comes last so that a row wins. It replaces projects as a whole, which is why rows
 * spread listed or unread into their own object.
 */
function stateAt(address: string, situation: Partial<BarSituation> = {}) {
  const [path = "", query = ""] = address.split("?")
  return projectBarState({
    path,
    query,
    projects: listed,
    activeProject: null,
    recordProject: null,
    ...situation,
  })
}

// The rows with loading true show that a reload hides only what is unknown: "neuf" is not listed,
// so it waits with "chargement", while "12" is listed and keeps its page. An error during a reload
// leaves "12" on screen in the same way.
test.each<[string, Partial<BarSituation>, object]>([
  // A module page takes its project from the address, else from the window, else from the user.
  ["/financier?operation=5", { activeProject: "12" }, { projectId: "5", content: "page" }],
  ["/financier?vue=x", { activeProject: "12" }, { content: { redirect: "/financier?vue=x&operation=12" } }],
  ["/taches", { activeProject: "12" }, { content: { redirect: "/taches?projectId=12" } }],
  ["/financier", {}, { content: "choix" }],
  ["/financier", { activeProject: "archivé" }, { content: "choix" }],
  ["/courrier?projet=tous", { activeProject: "12" }, { projectId: null, tous: true, content: "page" }],
  // What the list says of the project.
  ["/planning?operation=sans%20fiche", {}, { projectId: "sans fiche", content: "sans-fiche" }],
  ["/projet/sans%20fiche", {}, { projectId: "sans fiche", content: "page" }],
  ["/projet/x", {}, { projectId: "x", content: "inaccessible" }],
  ["/projets", { activeProject: "x" }, { projectId: "x", content: "page" }],
  ["/projet/neuf", { projects: { ...listed, loading: true } }, { content: "chargement" }],
  ["/projet/12", { projects: { ...listed, loading: true } }, { content: "page" }],
  ["/projet/12", { projects: { ...listed, erreur: "hors ligne" } }, { content: "page" }],
  ["/financier", { projects: { ...unread, loading: true }, activeProject: "12" }, { content: "chargement" }],
  ["/projets/12", { projects: { ...unread, erreur: "hors ligne" } }, { content: "erreur" }],
  ["/financier?operation=12", { projects: { ...unread, loading: true } }, { content: "page" }],
  // Pages of a record, and pages alone.
  ["/conversation/c", { recordProject: "12" }, { projectId: "12", ofRecord: true, content: "page" }],
  ["/reunions/r", { activeProject: "12" }, { projectId: null, ofRecord: true, content: "page" }],
  ["/settings/profil", { activeProject: "12" }, { selector: false, content: "page" }],
  ["/planning?operation=12&seul=1", {}, { selector: false, content: "page" }],
])("%s, %j: %j", (address, situation, state) => {
  expect(stateAt(address, situation)).toMatchObject(state)
})

test("all projects at once leave no project in the address", () => {
  // operation=5 goes, since it names a single project; onglet stays, and projet=tous is added at
  // the end.
  expect(allProjectsRoute("/courrier", "operation=5&onglet=envois")).toBe(
    "/courrier?onglet=envois&projet=tous",
  )
})
