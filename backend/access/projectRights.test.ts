import { expect, test } from "vitest"
import type { MesDroits } from "#common/rights/rights.ts"
import { families } from "#backend/families.ts"
import { LOCAL_OWNER } from "#backend/identity/user.ts"
import { createProject, projects } from "#backend/projects/projectTable.ts"
import { Database } from "#backend/storage/database.ts"
import { Records } from "#backend/storage/records.ts"
import { projectAccess } from "./accessTable.ts"
import { type Gesture, requireRights, rightsOn } from "./projectRights.ts"

const limited: MesDroits = {
  modules: { journal: "edition", financier: "lecture", planning: "aucun" },
  permissions: ["DIFFUSER"],
  interne: true,
  archive: false,
}
const archived: MesDroits = { ...limited, permissions: ["SUPPRIMER_CHANTIER"], archive: true }

test.each<[string, MesDroits, Gesture, string]>([
  ["edit an open module", limited, { module: "journal", changes: true }, "allowed"],
  ["read a read-only module", limited, { module: "financier", changes: false }, "allowed"],
  ["edit a read-only module", limited, { module: "financier", changes: true }, "LECTURE_SEULE"],
  ["read a closed module", limited, { module: "planning", changes: false }, "INTERDIT"],
  ["read a module never opened", limited, { module: "offres", changes: false }, "INTERDIT"],
  ["use a permission held", limited, { module: "journal", changes: true, permission: "DIFFUSER" }, "allowed"],
  ["use one not held", limited, { module: "journal", changes: true, permission: "CHAT" }, "INTERDIT"],
  ["read mails without the permission", limited, { module: "courrier", changes: false }, "INTERDIT"],
  ["change what belongs to no module", limited, { changes: true }, "allowed"],
  ["edit an archived project", archived, { module: "journal", changes: true }, "LECTURE_SEULE"],
  ["read an archived project", archived, { module: "journal", changes: false }, "allowed"],
  ["change an archived project itself", archived, { changes: true }, "LECTURE_SEULE"],
  ["restore it", archived, { changes: true, permission: "SUPPRIMER_CHANTIER" }, "allowed"],
])("%s", (_, rights, gesture, outcome) => {
  const attempt = () => {
    try {
      requireRights(rights, gesture)
      return "allowed"
    } catch (refusal) {
      return (refusal as { code: string }).code
    }
  }
  expect(attempt()).toBe(outcome)
})

test("a member of the firm may do everything, until their access to the project is set", () => {
  const records = new Records(new Database(":memory:", families), "local", () => new Date())
  const project = createProject(records, { name: "Halle" })
  expect(rightsOn(records, LOCAL_OWNER, project).modules.financier).toBe("edition")
  const access = { userId: LOCAL_OWNER.id, modules: { journal: "lecture" as const }, permissions: [] }
  records.create(projectAccess, access, { project: project.id })
  expect(rightsOn(records, LOCAL_OWNER, records.get(projects, project.id))).toEqual({
    modules: { journal: "lecture" },
    permissions: [],
    interne: true,
    archive: false,
  })
})
