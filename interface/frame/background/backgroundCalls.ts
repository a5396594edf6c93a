import { syncFinancialDeposits } from "#interface/financial/deposits/syncFinancialDeposits.ts"
import { authFetch } from "#interface/foundation/access/authFetch.ts"
import { backendBaseUrl } from "#interface/foundation/access/backendBaseUrl.ts"
import { singleFlight } from "#interface/foundation/loading/singleFlight.ts"
import { useRecurringJob } from "#interface/foundation/loading/useRecurringJob.ts"

const MINUTE_MS = 60_000

/**
 * One call at a time, whose failure waits for the next: a window that gets and loses the focus ten times in a row asks
 * the backend once.
 */
function backgroundPost(path: string, init?: RequestInit): () => Promise<void> {
  return singleFlight(async () => {
    await authFetch(backendBaseUrl + path, { method: "POST", ...init }).catch(() => undefined)
  })
}

const tick = backgroundPost("/api/moex/scheduled-tasks/tick")
const scanFinancialMail = backgroundPost("/api/financier/releve")
const scanMail = backgroundPost("/api/courrier/releve", {
  headers: { "content-type": "application/json" },
  body: "{}",
})

/** The backend has no clock of its own for the user's tasks: the open window makes it look for those that are due. */
export function useScheduledTaskTick(enabled = true): void {
  useRecurringJob(tick, MINUTE_MS, { enabled, on: ["focus", "visibilitychange"] })
}

export function useFinancialMailScan(enabled = true): void {
  useRecurringJob(scanFinancialMail, 60 * MINUTE_MS, { enabled })
}

export function useMailScan(enabled = true): void {
  useRecurringJob(scanMail, 60 * MINUTE_MS, { enabled })
}

/** What companies left through their deposit links. */
export function useDepositSync(enabled = true): void {
  useRecurringJob(syncFinancialDeposits, 10 * MINUTE_MS, { enabled })
}
