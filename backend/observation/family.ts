/*
 * Declares the path and the table of observations, and loads their routes on demand.
 */
import type { Family } from "#backend/family.ts"
import { observations } from "./observationTable.ts"

export const observationFamily: Family = {
  name: "observation",
  paths: ["/api/observation"],
  schema: [observations],
  routes: () => import("./routes.ts"),
}
