/*
 * Checks which entries the sider offers, where they lead and which one is active, by calling the
 * two pure functions of siderEntries.ts without rendering anything.
 */
import { expect, test } from "vitest"
import type { FirmAccess } from "#interface/foundation/rights/firmAccess.ts"
import { projectEntries, siderSections } from "./siderEntries.ts"

/**
 * The slash in the project id makes its encoding visible: `7/b` must come out as `7%2Fb`.
 */
const place = { pathname: "/chantier/7/3", projectId: "7/b", access: null as FirmAccess | null }

function pathsAt(given: typeof place) {
  const entries = [...projectEntries(given), ...siderSections(given).flatMap(({ onglets }) => onglets)]
  return Object.fromEntries(entries.map(({ label, path }) => [label, path]))
}

test("entries lead to the project at hand, else to the choice of one", () => {
  expect(pathsAt(place)).toMatchObject({
    "Tableau de bord": "/operations/7%2Fb",
    Discussions: "/projet/7%2Fb",
    "Tâches programmées": "/taches?projectId=7%2Fb",
    Planning: "/planning?operation=7%2Fb",
    Visas: null,
  })
  // Without a project, each path must be either the list of projects or null, whatever the module.
  const without = pathsAt({ ...place, projectId: null as never })
  expect(new Set(Object.values(without))).toEqual(new Set(["/projets", null]))
  expect(without).toMatchObject({ Mémoire: null, Visas: null, DOE: null, Planning: "/projets" })
})

test("one entry is marked for the page on screen", () => {
  // `/chantier` is no module's own path: it reaches « Réunions » through `also`.
  const active = siderSections(place).flatMap(({ onglets }) => onglets.filter(({ isActive }) => isActive))
  expect(active.map(({ label }) => label)).toEqual(["Réunions"])
})

test("what the firm does not open is not shown, nor an empty section", () => {
  // Discussions and Mémoire are expected to vanish here, whereas Visas, Courrier and DOE must stay
  // although this access names none of them.
  const access = { modules: { point360: true, journal: true }, chat: false, taches: true, creerProjet: true }
  const labels = Object.keys(pathsAt({ ...place, access }))
  expect(labels).toEqual([
    "Tableau de bord",
    "Tâches programmées",
    "Visas",
    "Journal de chantier",
    "Courrier",
    "DOE",
  ])
  expect(siderSections({ ...place, access }).map(({ key }) => key)).toEqual(["execution"])
})
