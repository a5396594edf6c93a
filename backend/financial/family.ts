/*
 * Declares the financial addresses; their routes load when first called.
 */
import type { Family } from "#backend/family.ts"

export const financialFamily: Family = {
  name: "financial",
  paths: ["/api/financier"],
  routes: () => import("./routes.ts"),
}
