/** What the backend learns of the screens: their route, a duration or an error's type and place; never their content. */
export type ObservationEvent =
  | { genre: "ecran"; nom: string; dureeMs: number }
  | { genre: "erreur_ecran"; nom: string; type: string; ou?: string }

const MOST_WAITING = 40
const BATCH = 20

const waiting: ObservationEvent[] = []

/** A burst beyond what fits tells nothing new: it is dropped. */
export function queueObservation(event: ObservationEvent): void {
  if (waiting.length < MOST_WAITING) waiting.push(event)
}

/** Answers how many events were taken. A refused batch is not sent again. */
export async function flushObservations(
  send: (events: ObservationEvent[]) => Promise<unknown>,
): Promise<number> {
  let sent = 0
  while (waiting.length > 0) {
    const batch = waiting.splice(0, BATCH)
    try {
      await send(batch)
      sent += batch.length
    } catch {
      // Observation never disturbs the page.
    }
  }
  return sent
}
