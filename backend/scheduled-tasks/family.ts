/*
 * Declares the path of scheduled tasks and loads their routes on demand.
 */
import type { Family } from "#backend/family.ts"

export const scheduledTasksFamily: Family = {
  name: "scheduled-tasks",
  paths: ["/api/moex/scheduled-tasks"],
  routes: () => import("./routes.ts"),
}
