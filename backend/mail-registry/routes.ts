import type { Route } from "#backend/http/route.ts"
import { trigger } from "#backend/jobs/trigger.ts"

export const routes: Route[] = [
  // The registry reads no mailbox yet.
  trigger("/api/courrier/releve", "mail-scan", async () => {}),
]
