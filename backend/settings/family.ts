/*
 * Declares the paths and both tables of the settings, and loads their routes on demand.
 */
import type { Family } from "#backend/family.ts"
import { firmIdentities, profiles } from "./identityTables.ts"

export const settingsFamily: Family = {
  name: "settings",
  paths: ["/api/moex/profile", "/api/org/cabinet"],
  schema: [profiles, firmIdentities],
  routes: () => import("./routes.ts"),
}
