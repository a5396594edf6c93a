import { get, type Route } from "#backend/http/route.ts"
import { trigger } from "#backend/jobs/trigger.ts"

export const routes: Route[] = [
  // The financial module reads no mailbox yet.
  trigger("/api/financier/releve", "financial-mail-scan", async () => {}),
  // No deposit link can be sent yet, so nothing was left through one.
  get("/api/financier/depots", { project: null, answer: () => ({ depots: [] }) }),
]
