/*
 * Declares the deliverables' paths and table, and imports the routes when they are asked for.
 */
import type { Family } from "#backend/family.ts"
import { deliverables } from "./deliverableTable.ts"

export const deliverablesFamily: Family = {
  name: "deliverables",
  paths: ["/api/moex/deliverables"],
  schema: [deliverables],
  routes: () => import("./routes.ts"),
}
