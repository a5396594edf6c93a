/*
 * Declares the path and table of consent, with routes whose module is loaded only when they are
 * asked for.
 */
import type { Family } from "#backend/family.ts"
import { termsAcceptances } from "./termsAcceptanceTable.ts"

export const consentFamily: Family = {
  name: "consent",
  paths: ["/api/user/cgu-accept"],
  schema: [termsAcceptances],
  routes: () => import("./routes.ts"),
}
