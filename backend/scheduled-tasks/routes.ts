import type { Route } from "#backend/http/route.ts"
import { trigger } from "#backend/jobs/trigger.ts"

export const routes: Route[] = [
  // No task can be scheduled yet, so none is ever due.
  trigger("/api/moex/scheduled-tasks/tick", "scheduled-tasks", async () => {}),
]
