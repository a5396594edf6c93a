/*
 * Ties the upload path to routes that are imported when `routes` is called.
 */
import type { Family } from "#backend/family.ts"

export const uploadsFamily: Family = {
  name: "uploads",
  paths: ["/api/upload"],
  routes: () => import("./routes.ts"),
}
