/*
 * Declares the paths and both tables of the projects, and loads their routes on demand.
 */
import type { Family } from "#backend/family.ts"
import { lots, projects } from "./projectTable.ts"

export const projectsFamily: Family = {
  name: "projects",
  paths: ["/api/moex/projects", "/api/operation", "/api/board"],
  schema: [projects, lots],
  routes: () => import("./routes.ts"),
}
