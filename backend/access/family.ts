import type { Family } from "#backend/family.ts"
import { projectAccess } from "./accessTable.ts"

export const accessFamily: Family = {
  name: "access",
  paths: ["/api/acces", "/api/espaces", "/api/espace", "/api/stockage"],
  schema: [projectAccess],
  routes: () => import("./routes.ts"),
}
