/*
 * Declares one API address, whose routes load only when routes() is called.
 */
import type { Family } from "#backend/family.ts"

export const mailRegistryFamily: Family = {
  name: "mail-registry",
  paths: ["/api/courrier"],
  routes: () => import("./routes.ts"),
}
