import { measureSettleTime } from "./measureSettleTime.ts"
import { flushObservations, queueObservation, type ObservationEvent } from "./observationQueue.ts"
import { errorLocation, errorTypeName, observedScreenName } from "./observedNames.ts"

/** Watches how long each screen takes to settle and which errors screens meet, for the life of the window. */
export function startScreenObservation(
  page: Window & { navigation?: Navigation },
  {
    envoyer,
    surChangement,
    maintenant,
    periodeMs = 30_000,
  }: {
    envoyer: (events: ObservationEvent[]) => Promise<unknown>
    surChangement: (changed: () => void) => () => void
    maintenant: () => number
    periodeMs?: number
  },
): void {
  let measuredHash: string | undefined
  const screen = () => observedScreenName(page.location.hash)
  const flush = () => void flushObservations(envoyer)
  let stopMeasure = () => {}

  function measureScreen(): void {
    if (page.location.hash === measuredHash) return
    measuredHash = page.location.hash
    stopMeasure()
    const nom = screen()
    stopMeasure = measureSettleTime({ maintenant, surChangement }, (dureeMs) =>
      queueObservation({ genre: "ecran", nom, dureeMs }),
    )
  }

  try {
    page.addEventListener("error", ({ error, filename, lineno }) => {
      const ou = errorLocation(filename, lineno)
      queueObservation({
        genre: "erreur_ecran",
        nom: screen(),
        type: errorTypeName(error),
        ...(ou && { ou }),
      })
    })
    page.addEventListener("unhandledrejection", ({ reason }) =>
      queueObservation({ genre: "erreur_ecran", nom: screen(), type: errorTypeName(reason) }),
    )
    page.addEventListener("hashchange", measureScreen)
    // The router changes the hash without the event of that name.
    page.navigation?.addEventListener("currententrychange", measureScreen)
    page.addEventListener("pagehide", flush)
    page.setInterval(flush, periodeMs)
    measureScreen()
  } catch {
    // A page that cannot be observed works all the same.
  }
}
