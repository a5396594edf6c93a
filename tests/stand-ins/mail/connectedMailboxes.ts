import type { MailEnvironment } from "#mail-bridges/provider.ts"
import { gmailReading } from "#mail-bridges/reading/gmailReading.ts"
import { outlookReading } from "#mail-bridges/reading/outlookReading.ts"
import { gmailSending } from "#mail-bridges/sending/gmailSending.ts"
import { outlookSending } from "#mail-bridges/sending/outlookSending.ts"
import { handClock } from "#mail-bridges/testing/testEnvironment.ts"
import { startMailProviders } from "./mailProviders.ts"

/** Both stand-ins, the operations that the bridges offer on them, and one clock for all. */
export async function connectedMailboxes() {
  const clock = handClock()
  const providers = await startMailProviders({ now: clock.now })
  const environment: MailEnvironment = { fetch, clock, hosts: providers.hosts, log: () => {} }
  const { gmail, outlook } = providers
  return {
    providers,
    clock,
    gmail: { ...gmailReading(environment, gmail.access), ...gmailSending(environment, gmail.access) },
    /** Made anew each time, as for each request. */
    outlook: () => ({
      ...outlookReading(environment, outlook.access),
      ...outlookSending(environment, outlook.access),
    }),
    /** Lets the time limit pass once a request that matches has arrived. */
    async letExpire(pattern: RegExp, limit = 15_000): Promise<void> {
      const arrived = () => providers.requests.some((request) => pattern.test(request))
      while (!arrived()) await new Promise((resolve) => setTimeout(resolve, 5))
      clock.advance(limit)
    },
  }
}

export type ConnectedMailboxes = Awaited<ReturnType<typeof connectedMailboxes>>
