export interface SettleTimeOptions {
  maintenant: () => number
  /** Calls back at every change of the page; answers the function that stops it. */
  surChangement: (changed: () => void) => () => void
  attendre?: (elapsed: () => void, milliseconds: number) => unknown
  annuler?: (timer: unknown) => void
  calmeMs?: number
  plafondMs?: number
}

/**
 * Reports, once the page has rested, how long it took to its last change. A page that never rests reports nothing.
 * Answers the function that gives up.
 */
export function measureSettleTime(
  {
    maintenant,
    surChangement,
    attendre = (elapsed, milliseconds) => setTimeout(elapsed, milliseconds),
    annuler = (timer) => clearTimeout(timer as number),
    calmeMs = 600,
    plafondMs = 20_000,
  }: SettleTimeOptions,
  report: (milliseconds: number) => void,
): () => void {
  const start = maintenant()
  let lastChange = start
  let quiet = attendre(settled, calmeMs)
  const ceiling = attendre(stop, plafondMs)
  const stopWatching = surChangement(() => {
    lastChange = maintenant()
    annuler(quiet)
    quiet = attendre(settled, calmeMs)
  })

  function stop(): void {
    annuler(quiet)
    annuler(ceiling)
    stopWatching()
  }

  function settled(): void {
    stop()
    report(Math.max(0, Math.round(lastChange - start)))
  }

  return stop
}
